/*
 * Turns the steps of fingers into taps, long presses, presses and flicks. Follow keeps the list of
 * fingers that are down and hands their steps to the virtual methods of the kind, which decide by
 * setState; OnUpdate then lets time pass. States from Ended on are final and last until the next
 * update, which goes back to Idle, forgets the fingers and calls reset. Each kind sets its state
 * before it tells its own stream.
 */
#include "engine/input/gesture.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/rx/time.h"

namespace engine {

FIELDS(Gesture)
FIELDS(TapGesture, BASE(Gesture), NumberOfTapsRequired, TimeLimit, DistanceLimit)
FIELDS(LongPressGesture, BASE(Gesture), TimeToPress, DistanceLimit)
FIELDS(PressGesture, BASE(Gesture))
FIELDS(FlickGesture, BASE(Gesture), FlickTime, MinDistance)

// ---- What all have ----

float Gesture::PixelsOf(float centimetres) { return centimetres * Input::Current().DotsPerCentimetre(); }

void Gesture::Follow(const Pointer& pointer)
{
    const bool isNew = pointer.phase == PointerPhase::Began;
    if (isNew && _state >= GestureState::Ended) setState(GestureState::Idle);  // it ended in this very frame
    if (!IsActiveAndEnabled()) return;
    const auto known = std::ranges::find(_pointers, pointer.id, &Pointer::id);
    if (isNew) {
        _pointers.push_back(pointer);
        _position = _pointers.front().position;
        return pointersPressed({pointer});
    }
    // A finger that the return to Idle has forgotten counts for nothing until it goes down anew.
    if (known == _pointers.end()) return;
    *known = pointer;
    // Taken before the finger leaves the list, so that a release still finds where it was lifted.
    _position = _pointers.front().position;
    if (pointer.phase == PointerPhase::Moved) return pointersUpdated({pointer});
    _pointers.erase(known);
    if (pointer.phase == PointerPhase::Cancelled) return setState(GestureState::Cancelled);
    pointersReleased({pointer});
}

void Gesture::setState(GestureState state)
{
    if (state == _state) return;
    _state = state;
    // Cleaned up before the listeners hear of it: at Idle the last flick is already zero.
    if (state == GestureState::Idle) {
        _pointers.clear();
        reset();
    }
    _changed.OnNext(state);
}

void Gesture::OnUpdate()
{
    if (_state >= GestureState::Ended) setState(GestureState::Idle);
    OnTimePassed();
}

void Gesture::OnDisable()
{
    // A gesture under way is told as Cancelled first, so that listeners learn it came to nothing.
    if (_state != GestureState::Idle && _state < GestureState::Ended) setState(GestureState::Cancelled);
    setState(GestureState::Idle);
}

// ---- Taps ----

void TapGesture::pointersPressed(const std::vector<Pointer>&)
{
    // Time and place count from the first tap; later ones must keep within the same limits.
    if (_taps == 0) {
        _begun = Time().real;
        _start = ScreenPosition();
    }
    setState(Pointers().size() > 1 || IsTooFar() ? GestureState::Failed : GestureState::Possible);
}

void TapGesture::pointersUpdated(const std::vector<Pointer>&)
{
    if (IsTooFar()) setState(GestureState::Failed);
}

void TapGesture::pointersReleased(const std::vector<Pointer>&)
{
    // With two taps required, the first release makes _taps 1 and the state stays Possible; the
    // second ends it.
    if (State() != GestureState::Possible || ++_taps < NumberOfTapsRequired) return;
    setState(GestureState::Ended);
    _tapped.OnNext();
}

bool TapGesture::IsTooFar() const { return (ScreenPosition() - _start).Length() > PixelsOf(DistanceLimit); }

void TapGesture::OnTimePassed()
{
    if (State() == GestureState::Possible && Time().real - _begun > TimeLimit) setState(GestureState::Failed);
}

void TapGesture::reset() { _taps = 0; }

// ---- Presses ----

void LongPressGesture::pointersPressed(const std::vector<Pointer>&)
{
    if (State() != GestureState::Idle) return;
    _begun = Time().real;
    _start = ScreenPosition();
    setState(GestureState::Possible);
}

void LongPressGesture::pointersUpdated(const std::vector<Pointer>&)
{
    const bool isTooFar = (ScreenPosition() - _start).Length() > PixelsOf(DistanceLimit);
    if (State() == GestureState::Possible && isTooFar) setState(GestureState::Failed);
}

void LongPressGesture::pointersReleased(const std::vector<Pointer>&)
{
    if (State() == GestureState::Possible && Pointers().empty()) setState(GestureState::Failed);
}

void LongPressGesture::OnTimePassed()
{
    // Recognised while the finger is still down, in the first frame that reaches the time.
    if (State() != GestureState::Possible || Time().real - _begun < TimeToPress) return;
    setState(GestureState::Ended);
    _longPressed.OnNext();
}

void PressGesture::pointersPressed(const std::vector<Pointer>&)
{
    setState(GestureState::Ended);
    _pressed.OnNext();
}

// ---- Flicks ----

void FlickGesture::Note(Vector2 position)
{
    const double now = Time().real;
    // The small allowance keeps a step that is just FlickTime old in spite of rounding. With 0.1
    // and a release at 1.00, a step at 0.85 goes and one at 0.92 stays. A finger that rested
    // longer before it was lifted has no way left.
    std::erase_if(_way, [&](const Step& step) { return now - step.time > FlickTime + 1e-6; });
    _way.push_back({now, position});
}

void FlickGesture::pointersPressed(const std::vector<Pointer>&)
{
    if (State() != GestureState::Idle) return;
    Note(ScreenPosition());
    setState(GestureState::Began);
}

void FlickGesture::pointersUpdated(const std::vector<Pointer>&) { Note(ScreenPosition()); }

void FlickGesture::pointersReleased(const std::vector<Pointer>& pointers)
{
    if (State() != GestureState::Began || !Pointers().empty()) return;
    Note(pointers.front().position);
    const Vector2 way = _way.back().position - _way.front().position;
    if (way.Length() < PixelsOf(MinDistance)) return setState(GestureState::Failed);
    // Set before the state changes, so that listeners can read it then.
    _flick = way;
    setState(GestureState::Ended);
    _flicked.OnNext();
}

void FlickGesture::reset()
{
    _way.clear();
    _flick = {};
}

}
