/*
 * Edits an article as a list of elements, previews it and keeps it as a JSON file. _elements is
 * the truth: its order and values are what Refresh draws and Save writes, and each element owns a
 * row in the list on screen. The row in _selected decides which element the input fields show and
 * change. Edits only reach _elements; the preview follows at the next Refresh, which the button, a
 * change of place and Load bring about.
 */
#include "tools/scenes/json_layout_editor.h"

#include <algorithm>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/server/error_handler.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(JSONLayoutSelect, SelectButton, DeleteButton, Name, Image)
FIELDS(JSONLayoutEditor, Viewer, SelectParent, SelectTemplate, TemplateParent, LoadTemplate, LoadListPanel,
       SelectListPanel, StringInput, SizeInput, LinkStringInput, FileNameInput, PivotDropdown, PlaceDropdown, Article,
       Places, PlaceWidths, ImageButton, TextButton, LinkButton, SectionButton, CloseButton, RefreshUI, SaveButton,
       ShowLoadListButton, MoveUpButton, MoveDownButton)

namespace {

constexpr engine::Color Highlight{1, 0.92156863f, 0.015686275f, 1};

// A name, maybe in a folder below, and no way to another one.
bool IsPlain(const std::string& name)
{
    // Each part between slashes is checked by itself: "news/spring" passes, while "../spring",
    // ".spring" and "c:spring" do not.
    return std::ranges::all_of(engine::Split(name, "/"), [](const std::string& part) {
        return !engine::IsBlank(part) && !part.starts_with(".") && part.find_first_of("\\:") == std::string::npos;
    });
}

}

void JSONLayoutSelect::Select(bool isSelected) { Image->SetColor(isSelected ? Highlight : engine::Color::White); }

void JSONLayoutEditor::OnStart()
{
    // The values a new element starts with. Their number matters as well: it decides which fields
    // ShowValues offers and what SetValue accepts.
    const auto adds = [this](const Ref<Button>& button, const std::vector<std::string>& values) {
        Bind(button, MenuButtonType::Common, [this, values] { Append({values}); });
    };
    adds(ImageButton, {"Image", "", "100", "0"});
    adds(TextButton, {"Text", "", "30", "0"});
    adds(LinkButton, {"LinkImage", "", "100", "0", ""});
    adds(SectionButton, {"Open", "white"});
    adds(CloseButton, {"Close"});
    Bind(RefreshUI, MenuButtonType::Common, [this] { return Refresh(); });
    Bind(SaveButton, MenuButtonType::Common, [this] { return Save(); });
    Bind(ShowLoadListButton, MenuButtonType::OpenWindow, [this] { ToggleLoadList(); });
    Bind(MoveUpButton, MenuButtonType::Common, [this] { Move(-1); });
    Bind(MoveDownButton, MenuButtonType::Common, [this] { Move(1); });

    // Place 0 holds the kind, 1 the string, 2 the size, 3 the pivot and 4 the link. The templates
    // above have to keep this order.
    const auto writes = [this](const Ref<engine::InputField>& input, std::size_t place) {
        input->OnValueChanged()
            .Subscribe([this, place](const std::string& text) { SetValue(place, text); })
            .AddTo(this);
    };
    writes(StringInput, 1), writes(SizeInput, 2), writes(LinkStringInput, 4);
    PivotDropdown->OnValueChanged().Subscribe([this](int pivot) { SetValue(3, std::to_string(pivot)); }).AddTo(this);
    PlaceDropdown->SetOptions(Places);
    PlaceDropdown->OnValueChanged().Subscribe([this](int place) { ShowAt(place); }).AddTo(this);
    // Sets the width and draws the still empty article, without waiting for a choice in the
    // dropdown.
    ShowAt(0);
    ShowValues();
}

// Lines break where the players' screen breaks them.
void JSONLayoutEditor::ShowAt(int place)
{
    // PlaceWidths runs parallel to Places and needs a width for each, or at() throws.
    Article->SetWidth(PlaceWidths.at(static_cast<std::size_t>(place)));
    AsStream(Refresh()).Subscribe().AddTo(this);
}

// ---- The elements ----

void JSONLayoutEditor::Append(LayoutNode node)
{
    // A loaded node may come without values; it gets an empty one, as front() below needs at least
    // one.
    if (node.Values.empty()) node.Values.emplace_back();
    const auto row = TemplateFactory::Clone<JSONLayoutSelect>(*SelectTemplate, {.parent = SelectParent.Get()});
    row->SetName(node.Values.front());
    row->BindToOnClickSelect([this, row] { Select(row); });
    row->BindToOnClickDelete([this, row] { Delete(row); });
    _elements.push_back({std::move(node), row});
}

std::vector<JSONLayoutEditor::Element>::iterator JSONLayoutEditor::Selected()
{
    // Found by its row and not by its place, so the selection stays with an element when Move
    // shifts it.
    return _selected ? std::ranges::find(_elements, _selected, &Element::row) : _elements.end();
}

void JSONLayoutEditor::Select(const Ref<JSONLayoutSelect>& row)
{
    // The old row is unmarked first, so that selecting the same one again leaves it marked. An
    // empty Ref clears the selection and hides the fields.
    if (_selected) _selected->Select(false);
    _selected = row;
    if (_selected) _selected->Select(true);
    ShowValues();
}

void JSONLayoutEditor::Delete(const Ref<JSONLayoutSelect>& row)
{
    // The selection is dropped while the row still exists, so that _selected never points to a
    // destroyed one.
    if (row == _selected) Select({});
    std::erase_if(_elements, [&](const Element& one) { return one.row == row; });
    row->Destroy();
}

void JSONLayoutEditor::Move(int by)
{
    const auto from = Selected();
    if (from == _elements.end()) return;
    const auto place = from - _elements.begin(), to = place + by;
    // At either end nothing happens: the last of three is at place 2, and a step down would lead
    // to 3.
    if (to < 0 || to >= std::ssize(_elements)) return;
    // The element and its row are moved together, since the user sees the order of the rows but
    // _elements is what is saved.
    std::iter_swap(from, _elements.begin() + to);
    _selected->Self().SetSiblingIndex(static_cast<std::size_t>(to));
}

// Only what this kind of element has can be written.
void JSONLayoutEditor::ShowValues()
{
    const auto selected = Selected();
    const auto values = selected == _elements.end() ? std::vector<std::string>() : selected->node.Values;
    // A field is shown if the element has a value at its place. "Open" has two values and shows
    // only the string; "LinkImage" has five and shows everything. The text is set silently, so
    // that filling a field does not come back as an edit through SetValue.
    const auto show = [&](const Ref<engine::InputField>& input, std::size_t place) {
        input->Self().SetActive(place < values.size());
        if (place < values.size()) input->SetTextSilently(values[place]);
    };
    show(StringInput, 1), show(SizeInput, 2), show(LinkStringInput, 4);
    PivotDropdown->Self().SetActive(values.size() > 3);
    int pivot = 0;
    if (values.size() > 3) engine::TryParseNumber(values[3], pivot);
    PivotDropdown->SetValueSilently(pivot);
}

void JSONLayoutEditor::SetValue(std::size_t place, const std::string& value)
{
    const auto selected = Selected();
    // Without a selection, or if this kind has no such place, the input is dropped; the number of
    // values never grows here.
    if (selected != _elements.end() && place < selected->node.Values.size()) selected->node.Values[place] = value;
}

// ---- The document ----

Flow<Unit> JSONLayoutEditor::Refresh()
{
    LayoutData article;
    for (const auto& element : _elements) article.Layout.push_back(element.node);
    co_await HandleExceptionComplete(Viewer->CreateLayout(article));
}

Flow<Unit> JSONLayoutEditor::Save()
{
    const auto name = FileNameInput->Text();
    // Checked before a path is built from the name; otherwise a message appears and nothing is
    // written.
    if (!IsPlain(name)) {
        co_return co_await MessageBox::Confirm("保存できません", "ファイル名に使えない文字があります。");
    }
    LayoutData article;
    for (const auto& element : _elements) article.Layout.push_back(element.node);
    const auto path = Folder + name + ".json";
    // The name may bring its own folder: for "news/spring" the path is cut at the last slash, and
    // the folder news is created below Folder.
    engine::CreateFolder(path.substr(0, path.rfind('/')));
    engine::WriteFile(path, engine::ToJson(article));
}

void JSONLayoutEditor::ToggleLoadList()
{
    // The state is read from the panel itself, and the two panels take turns.
    const bool isShown = !LoadListPanel->IsActiveSelf();
    LoadListPanel->SetActive(isShown);
    SelectListPanel->SetActive(!isShown);
    ShowLoadListButton->GetInChildren<engine::Label>()->SetText(isShown ? "閉じる" : "既存のファイルをロード");
    if (!isShown) return;
    // The list is built anew at each opening, so files saved in the meantime appear in it. Closing
    // has returned before this.
    for (const auto& old : TemplateParent->ChildList()) old->Destroy();
    if (!engine::FolderExists(Folder)) return;
    for (const auto& path : engine::ListFiles(Folder, true)) {
        if (!path.ends_with(".json")) continue;
        auto& button = TemplateFactory::Clone(*LoadTemplate, {.parent = TemplateParent.Get()});
        // The path below Folder, with its ending: Load puts Folder in front of it again.
        const auto name = path.substr(std::string_view(Folder).size());
        button.GetInChildren<engine::Label>()->SetText(name);
        Bind(button.Get<Button>(), MenuButtonType::Common, [this, name] { return Load(name); });
    }
}

// The name is taken by value, as a coroutine can outlive a reference passed to it.
Flow<Unit> JSONLayoutEditor::Load(std::string name)
{
    // Read before anything is cleared: if reading or parsing throws, the present article is still
    // there.
    const auto article = engine::FromJson<LayoutData>(engine::ReadFile(Folder + name));
    // Comes before the rows are destroyed, as it still unmarks the selected one.
    Select({});
    for (const auto& element : _elements) element.row->Destroy();
    _elements.clear();
    for (const auto& node : article.Layout) Append(node);
    // Without the ending, which Save adds again: "news/spring.json" becomes "news/spring", and
    // saving goes back to the same file.
    FileNameInput->SetText(name.substr(0, name.size() - std::string_view(".json").size()));
    co_await Refresh();
}

}
