/*
 * Shows the chosen text on a label and, when opened, builds the list as child objects of the
 * dropdown. Tapping a row closes the list and sets the value; a touch outside it or switching the
 * dropdown off just closes it. SetValueSilently clamps the index and rewrites the label, and
 * SetValue adds the message to listeners.
 */
#include "engine/ui/dropdown.h"

#include <algorithm>

#include "engine/object/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui_canvas.h"

namespace engine {

FIELDS(Dropdown, BASE(Selectable), _options, _value, _style)

Stream<int> Dropdown::Values()
{
    // Deferred, so that each subscriber starts with the index as it is when it subscribes.
    return Defer([this] { return OnValueChanged().StartWith(_value); });
}

void Dropdown::OnCreate()
{
    _label = Self().GetOrAdd<Label>();
    _label->SetInset(24);
    _label->SetWrap(false);
    SetValueSilently(_value);
}

std::string Dropdown::SelectedText() const
{
    return _options.empty() ? "" : _options[static_cast<std::size_t>(_value)];
}

void Dropdown::SetOptions(std::vector<std::string> options)
{
    _options = std::move(options);
    // A shorter list may lower the index here, and listeners aren't told.
    SetValueSilently(_value);
}

void Dropdown::SetValueSilently(int index)
{
    // With 3 options an index of 7 becomes 2; with none it becomes 0.
    _value = std::clamp(index, 0, std::max(0, static_cast<int>(_options.size()) - 1));
    if (_label) _label->SetText(SelectedText());
}

void Dropdown::SetValue(int index)
{
    const int before = _value;
    SetValueSilently(index);
    // Compares the clamped index, so asking for one past the end while the last is chosen stays
    // silent.
    if (_value != before) _changed.OnNext(_value);
}

// ---- The list ----

namespace {

constexpr float RowHeight = 72;
constexpr int MostRows = 8;  // more are scrolled

Entity& NewBox(const char* name, Entity& parent)
{
    auto& box = World::Current().NewEntity(name, &parent);
    box.Add<Rectangle>();
    return box;
}

}

void Dropdown::Open()
{
    if (_list || _options.empty() || !CanBeUsed()) return;
    // Lies above its own screen or dialog, and closes when a finger goes elsewhere.
    const auto canvas = GetInParent<UICanvas>();
    auto& list = NewBox("DropdownList", Self());
    _list = &list;
    list.Add<UICanvas>()->SetOrder(canvas ? canvas->Order() + 1 : 1);
    auto& outside = NewBox("Outside", list);
    outside.Get<Rectangle>()->SetSize({4000, 4000});
    outside.Add<TouchArea>()->OnPointerDown().Subscribe([this](const auto&) { Close(); }).AddTo(outside);

    auto& panel = NewBox("Panel", list);
    panel.Add<Image>()->SetStyle("panel");
    panel.Add<ScrollView>();
    // The 16 is the rows' padding above and below: 3 options give 232, and 8 or more give 592.
    const float height = RowHeight * static_cast<float>(std::min(MostRows, static_cast<int>(_options.size()))) + 16;
    const auto frame = panel.Get<Rectangle>();
    const bool opensUp = Frame().ScreenArea().y < height * 1.1f;
    // Pivot and anchors go together: opening upwards, the panel's lower edge sits on the top of
    // the list's box, otherwise its upper edge sits on the bottom.
    frame->SetPivot({0.5f, opensUp ? 0.0f : 1.0f});
    frame->SetAnchors({0, opensUp ? 1.0f : 0.0f}, {1, opensUp ? 1.0f : 0.0f});
    frame->SetSizeOffset({0, height});

    auto& rows = NewBox("Rows", panel);
    const auto content = rows.Get<Rectangle>();
    content->SetPivot({0.5f, 1});
    content->SetAnchors({0, 1}, {1, 1});
    rows.Add<VerticalLayout>()->SetPadding(8, 8, 8, 8);
    rows.Add<ContentFitter>();
    panel.Get<ScrollView>()->Content = content;
    for (int i = 0; i < static_cast<int>(_options.size()); ++i) {
        auto& row = NewBox("Option", rows);
        row.Get<Rectangle>()->SetHeight(RowHeight);
        if (i == _value) row.Add<Image>()->SetStyle("row");
        const auto label = row.Add<Label>();
        label->SetInset(16);
        label->SetText(_options[static_cast<std::size_t>(i)]);
        row.Add<Button>()
            ->OnClick()
            .Subscribe([this, i](Unit) {
                // Closed first, so that listeners to the value already find IsOpen false.
                Close();
                SetValue(i);
            })
            .AddTo(row);
    }
}

void Dropdown::Close()
{
    if (_list) _list->Destroy();
    // Cleared at once, so that Open can build a new list.
    _list = {};
}

void Dropdown::PointerClick(const PointerEvent& event)
{
    Open();
    Selectable::PointerClick(event);
}

void Dropdown::OnSwitchedOff() { Close(); }

void Dropdown::Draw(Painter& painter, const Rect& area)
{
    painter.Panel(_style, area, CurrentLook());
    // An icon 32 wide that starts 56 from the right edge leaves 24, the same as the label's inset.
    painter.Icon("arrow-down", {area.XMax() - 56, area.Center().y - 16, 32, 32}, CurrentLook());
}

}
