/*
 * Edits a line or block of text that a label on the same object shows. BeginEdit registers the
 * field with Touches; Type and EraseLast then change the text through SetText, which tells
 * listeners, while Compose holds a draft that is shown but isn't yet part of the text. Show
 * rebuilds the label after each of these changes.
 */
#include "engine/ui/input_field.h"

#include <algorithm>
#include <cmath>

#include "engine/core/text.h"
#include "engine/object/entity.h"
#include "engine/rx/time.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/touches.h"

namespace engine {

namespace {

int CountOf(std::string_view text)
{
    // Counts characters, not bytes: "é" takes two bytes in UTF-8 but counts once.
    int count = 0;
    for (std::size_t at = 0; at < text.size(); ++count) NextCharacter(text, at);
    return count;
}

}

FIELDS(InputField, BASE(Selectable), _text, _placeholder, _limit, _password, _multiline, _style)

Stream<std::string> InputField::Values()
{
    // Deferred, so that a subscriber starts with the text of that moment.
    return Defer([this] { return OnValueChanged().StartWith(_text); });
}

void InputField::OnCreate()
{
    _label = Self().GetOrAdd<Label>();
    _label->SetInset(24);
    _label->SetWrap(_multiline);
    _label->SetShowsEnd(!_multiline);
    _label->SetReadsTags(false);  // a player may write "<3"
    Show();
}

void InputField::Show()
{
    if (!_label) return;
    // The placeholder goes as soon as editing begins, even before anything is typed.
    const bool isEmpty = _text.empty() && !_editing;
    _label->SetStyle(isEmpty ? "text-small" : "text");
    std::string shown = isEmpty ? _placeholder : _text + _draft;
    if (_password && !isEmpty) {
        const int count = CountOf(shown);
        shown.clear();
        for (int i = 0; i < count; ++i) shown += "●";
    }
    _label->SetText(std::move(shown));
}

void InputField::SetTextSilently(std::string text)
{
    _text = std::move(text);
    Show();
}

void InputField::SetText(std::string text)
{
    if (text == _text) return;
    SetTextSilently(std::move(text));
    _changed.OnNext(_text);
}

void InputField::SetPassword(bool password)
{
    _password = password;
    Show();
}

// ---- Editing ----

void InputField::BeginEdit()
{
    if (_editing || !CanBeUsed()) return;
    Touches::Current().Edit(this);
    _editing = true;
    Show();
}

void InputField::EndEdit()
{
    // The flag falls first, so a second call, even one made from within this one, does nothing.
    if (!std::exchange(_editing, false)) return;
    // A draft that was never typed is dropped, not added to the text.
    _draft.clear();
    Touches::Current().Edit({});
    Show();
    _ended.OnNext(_text);
}

void InputField::Type(std::string_view added)
{
    Compose({});  // this is what has become of it
    // Works on a copy, so listeners hear once for the whole addition and not for each character.
    std::string text = _text;
    int count = CountOf(text);
    for (std::size_t at = 0; at < added.size();) {
        char32_t character = NextCharacter(added, at);
        // With a limit of 5, adding "xyz" to "abcd" gives "abcdx". A text already over the limit
        // isn't cut.
        if (_limit > 0 && count >= _limit) break;
        if (_filter) character = _filter(text, count, character);
        // A filter drops a character by returning 0; what is dropped doesn't count towards the
        // limit.
        if (character == 0 || (character == '\n' && !_multiline)) continue;
        AppendUtf8(text, character);
        ++count;
    }
    SetText(std::move(text));
}

void InputField::Compose(std::string draft)
{
    _draft = std::move(draft);
    Show();
}

void InputField::EraseLast()
{
    // Removes a whole UTF-8 character: for "é", bytes C3 A9, the loop takes the continuation byte
    // A9 and the step after it takes C3.
    std::string text = _text;
    while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
    if (!text.empty()) text.pop_back();
    SetText(std::move(text));
}

void InputField::PointerClick(const PointerEvent& event)
{
    BeginEdit();
    Selectable::PointerClick(event);
}

void InputField::OnSwitchedOff() { EndEdit(); }

void InputField::Draw(Painter& painter, const Rect& area)
{
    painter.Panel(_style, area, CurrentLook());
    // Blinks once a second: 0.6 seconds on, 0.4 off.
    const bool isCaretVisible = _editing && std::fmod(Time().real, 1.0) < 0.6;
    if (!isCaretVisible || !_label) return;
    // The 48 is the label's inset on both sides: in a field 300 wide, a text of 400 holds the
    // caret at 252.
    const float after = _label->Text().empty() ? 0 : std::min(_label->TextSize().x, area.width - 48);
    painter.Fill({area.x + 24 + after + 3, area.Center().y - 18, 3, 36}, _label->Color());
}

}
