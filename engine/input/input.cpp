/*
 * Gathers what is reported between frames and plays it back in Update, at the engine's input step.
 * Handle turns a finger into a pointer with a small id: _held lists the fingers that are down, and
 * each of them has its entry in _pointers, which stays after the release until its end has been
 * shown for a frame. Listeners hear every step as it is played back, while those who ask see one
 * phase per frame.
 */
#include "engine/input/input.h"

#include <algorithm>

#include "engine/app/engine.h"

namespace engine {

Input::Input()
{
    Engine::Current().AtInput([this] { Update(); });
}

Input& Input::Current() { return Own<Input>(); }

void Input::Press(int finger, Vector2 at) { _events.push_back(Touch{finger, PointerPhase::Began, at}); }
void Input::Move(int finger, Vector2 at) { _events.push_back(Touch{finger, PointerPhase::Moved, at}); }
void Input::Release(int finger, Vector2 at) { _events.push_back(Touch{finger, PointerPhase::Ended, at}); }
void Input::Cancel(int finger) { _events.push_back(Touch{finger, PointerPhase::Cancelled, {}}); }
void Input::CancelAll()
{
    for (const auto& held : _held) Cancel(held.finger);
}
void Input::PressKey(Key key) { _events.push_back(key); }
void Input::Type(std::string text) { _events.push_back(std::move(text)); }
void Input::Compose(std::string draft) { _events.push_back(Draft{std::move(draft)}); }

bool Input::IsKeyDown(Key key) const { return std::ranges::find(_keys, key) != _keys.end(); }

void Input::Swallow(Key key) { std::erase(_keys, key); }

void Input::Update()
{
    _keys.clear();
    std::erase_if(_pointers, [](const Pointer& p) { return p.phase >= PointerPhase::Ended; });
    for (auto& pointer : _pointers) {
        const bool hasEnded = std::erase(_ending, pointer.id) > 0;
        pointer.phase = hasEnded ? PointerPhase::Ended : PointerPhase::Stationary;
    }
    // Taken out first: what listeners report meanwhile waits for the next frame instead of
    // changing the list under the loop.
    for (const auto& event : std::exchange(_events, {})) {
        if (const auto* touch = std::get_if<Touch>(&event)) {
            Handle(*touch);
        } else if (const auto* key = std::get_if<Key>(&event)) {
            _keys.push_back(*key);
            keyPressed.OnNext(*key);
        } else if (const auto* draft = std::get_if<Draft>(&event)) {
            composed.OnNext(draft->text);
        } else {
            typed.OnNext(std::get<std::string>(event));
        }
    }
}

void Input::Handle(const Touch& touch)
{
    const auto held = std::ranges::find(_held, touch.finger, &Held::finger);
    if (touch.phase == PointerPhase::Began) {
        if (held != _held.end()) Handle({touch.finger, PointerPhase::Cancelled, {}});  // nobody told its end
        if (!_multiTouch && !_held.empty()) return;
        // The smallest free id. One that ended in this frame is still listed, so it isn't given
        // out again yet.
        int id = 0;
        while (std::ranges::find(_pointers, id, &Pointer::id) != _pointers.end()) ++id;
        _held.push_back({touch.finger, id});
        _pointers.push_back({id, PointerPhase::Began, touch.position});
        return pointerChanged.OnNext(Pointer(_pointers.back()));
    }
    if (held == _held.end()) return;
    const int id = held->id;
    const auto pointer = std::ranges::find(_pointers, id, &Pointer::id);
    if (touch.phase != PointerPhase::Cancelled) pointer->position = touch.position;
    const Pointer now{id, touch.phase, pointer->position};
    if (touch.phase == PointerPhase::Moved) {
        // Began stays for the whole frame, or those who ask would miss it.
        if (pointer->phase != PointerPhase::Began) pointer->phase = touch.phase;
        return pointerChanged.OnNext(now);
    }
    _held.erase(held);
    // Pressed and released in one frame: it shows Began now, Ended in the next frame and is gone
    // in the third.
    if (pointer->phase == PointerPhase::Began) {
        _ending.push_back(id);
    } else {
        pointer->phase = touch.phase;
    }
    pointerChanged.OnNext(now);
    released.OnNext(now);
}

}
