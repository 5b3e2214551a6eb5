#include "game/player/gestures.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(SwipeGesture, BASE(Gesture), MovementThreshold)
FIELDS(SingleTapGesture, BASE(Gesture), RestTime, RestDistance, DistanceLimit)
FIELDS(DoubleTapGesture, BASE(SingleTapGesture), TimeLimit)
FIELDS(LongTapGesture, BASE(LongPressGesture))

// ---- Swipes ----

void SwipeGesture::pointersPressed(const std::vector<Pointer>& pointers)
{
    _waiting.push_back(pointers.front());
    setState(GestureState::Began);
}

void SwipeGesture::pointersUpdated(const std::vector<Pointer>& pointers)
{
    const auto& now = pointers.front();
    const auto finger = std::ranges::find(_waiting, now.id, &Pointer::id);
    if (finger == _waiting.end()) return;
    if (finger != _waiting.begin()) {
        finger->position = now.position;
        return;
    }
    const Vector2 way = now.position - finger->position;
    if (way.Length() < PixelsOf(MovementThreshold)) return;
    _waiting.erase(finger);
    _swiped.OnNext(way);
}

void SwipeGesture::pointersReleased(const std::vector<Pointer>& pointers)
{
    std::erase_if(_waiting, [&](const Pointer& finger) { return finger.id == pointers.front().id; });
    if (Pointers().empty()) setState(GestureState::Ended);
}

// ---- Taps ----

void SingleTapGesture::pointersPressed(const std::vector<Pointer>& pointers)
{
    const auto& now = pointers.front();
    _fingers.push_back({now.id, now.position, now.position, Time().real});
    setState(GestureState::Possible);
}

void SingleTapGesture::pointersUpdated(const std::vector<Pointer>& pointers)
{
    const auto& now = pointers.front();
    const auto finger = std::ranges::find(_fingers, now.id, &Finger::id);
    if (finger == _fingers.end()) return;
    if ((now.position - finger->start).Length() >= PixelsOf(DistanceLimit)) {
        _fingers.erase(finger);
    } else if ((now.position - finger->rest).Length() > PixelsOf(RestDistance)) {
        finger->rest = now.position;
        finger->since = Time().real;
    }
}

void SingleTapGesture::pointersReleased(const std::vector<Pointer>& pointers)
{
    const int id = pointers.front().id;
    const bool isTap = std::erase_if(_fingers, [&](const Finger& finger) { return finger.id == id; });
    if (Pointers().empty()) setState(GestureState::Ended);
    if (isTap) Tap();
}

void SingleTapGesture::OnTimePassed()
{
    const double now = Time().real;
    auto taps = std::erase_if(_fingers, [&](const Finger& finger) { return now - finger.since >= RestTime; });
    for (; taps > 0; --taps) Tap();
}

void DoubleTapGesture::Tap()
{
    const double now = Time().real;
    const auto first = std::exchange(_first, now);
    if (!first || now - *first > TimeLimit) return _firstTapped.OnNext();
    _first.reset();
    SingleTapGesture::Tap();
}

// ---- A finger that lies there ----

void LongTapGesture::OnCreate()
{
    OnLongPressed()
        .Subscribe([this](Unit) {
            if (_isLongPressed) return;
            _isLongPressed = true;
            _startPointId = Pointers().front().id;
        })
        .AddTo(this);
    Input::Current()
        .released
        .Subscribe([this](const Pointer& pointer) {
            if (!_isLongPressed || pointer.id != _startPointId) return;
            _isLongPressed = false;
            _released.OnNext();
        })
        .AddTo(this);
}

}
