#pragma once

#include <string>
#include <variant>
#include <vector>

#include "engine/input/pointer.h"
#include "engine/rx/subject.h"

namespace engine {

enum class Key : std::uint8_t { Escape, Return, Backspace, Tab, Space, Left, Right, Up, Down, B, E, Q, S, F1 };

// Fingers and keys. A window, a test and a written journey all report here; what they report is handed on in order at
// the beginning of the next frame, each event by itself, so that quick taps are neither lost nor merged.
class Input {
public:
    Input();
    static Input& Current();

    // ---- Who reports: positions are pixels from the lower left corner ----

    void Press(int finger, Vector2 position);
    void Move(int finger, Vector2 position);
    void Release(int finger, Vector2 position);
    void Cancel(int finger);  // the system took it
    void CancelAll();
    void PressKey(Key key);  // escape is also the phone's back key
    void Type(std::string text);
    void Compose(std::string draft);  // what an input method is still at work on; empty when that is done

    // ---- Who asks ----

    // As they are in this frame. A touch that began and ended within one frame is seen for two.
    const std::vector<Pointer>& Pointers() const { return _pointers; }
    bool IsKeyDown(Key key) const;             // went down in this frame
    void Swallow(Key key);                     // it has done its work: in this frame nobody else sees it down
    void SetTyping(bool on) { _typing = on; }  // a text is being written: phones show their keyboard
    bool IsTyping() const { return _typing; }
    float DotsPerCentimetre() const { return _dotsPerCentimetre; }
    void SetDotsPerCentimetre(float dots) { _dotsPerCentimetre = dots; }
    void SetMultiTouch(bool on) { _multiTouch = on; }  // off: while one finger is down, others count for nothing

    Subject<Pointer> pointerChanged;  // every single step
    Subject<Pointer> released;
    Subject<Key> keyPressed;
    Subject<std::string> typed;
    Subject<std::string> composed;

private:
    struct Touch {
        int finger;
        PointerPhase phase;
        Vector2 position;
    };
    struct Draft {
        std::string text;
    };
    struct Held {
        int finger;
        int id;
    };

    void Update();
    void Handle(const Touch& touch);

    std::vector<std::variant<Touch, Key, std::string, Draft>> _events;  // since the last frame
    std::vector<Pointer> _pointers;
    std::vector<Held> _held;
    std::vector<int> _ending;  // pointers whose end is shown in the next frame
    std::vector<Key> _keys;
    float _dotsPerCentimetre = 128;
    bool _multiTouch = true;
    bool _typing = false;
};

}
