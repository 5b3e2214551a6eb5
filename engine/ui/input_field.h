#pragma once

#include "engine/ui/selectable.h"

namespace engine {

class Label;

// A text that the player writes. A tap begins the editing; return, a tap elsewhere or switching it off ends it.
class InputField : public Selectable {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text);
    void SetTextSilently(std::string text);

    Stream<std::string> OnValueChanged() const { return _changed; }  // the changes to come
    Stream<std::string> Values();                                    // the present text first
    Stream<std::string> OnEndEdit() const { return _ended; }

    // Asked for each character: the text so far, where it would stand, and the character. Answers the one to take, or 0
    // for none.
    using Filter = Function<char32_t(const std::string& text, int index, char32_t added)>;
    void SetFilter(Filter filter) { _filter = std::move(filter); }
    void SetPassword(bool password);

    bool IsEditing() const { return _editing; }
    void BeginEdit();
    void EndEdit();

    // What the keyboard does, for the field that is being edited.
    void Type(std::string_view text);
    void Compose(std::string draft);  // shown behind the text, but no part of it yet
    bool IsComposing() const { return !_draft.empty(); }
    void EraseLast();

    void PointerClick(const PointerEvent& event) override;
    void Draw(Painter& painter, const Rect& area) override;

protected:
    void OnCreate() override;
    void OnSwitchedOff() override;

private:
    void Show();

    std::string _text;
    std::string _placeholder;
    int _limit = 0;  // characters; 0: none
    bool _password = false;
    bool _multiline = false;
    std::string _style = "well";
    bool _editing = false;
    std::string _draft;  // of the input method
    Ref<Label> _label;   // on the same object
    Filter _filter;
    Subject<std::string> _changed;
    Subject<std::string> _ended;
};

}
