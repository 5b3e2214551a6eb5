/*
 * Keeps a position measured in items and moves it by a drag, by a glide that slows down or by a
 * tween. All of them go through MoveTo, which tells listeners only of real changes. While a finger
 * drags, OnUpdate measures the speed; on release Settle either starts a tween to an item or leaves
 * the speed for OnUpdate to use up. JumpTo and ScrollTo clear the speed and kill the running tween
 * first, so that glide and tween don't pull against each other.
 */
#include "engine/ui/scroller.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/rectangle.h"

namespace engine {

FIELDS(Scroller, BASE(TouchArea), _vertical, _loop, _snap, _inertia, _draggable, _itemLength)

namespace {

constexpr float Glide = 0.135f;  // of the speed is left after a second
constexpr float SnapTime = 0.3f;

}

float Scroller::Wrapped(float position) const
{
    if (_count < 1) return 0;
    // fmod keeps the sign of the position, so with 5 items -1 stays -1 here and becomes 4 below.
    const float rest = std::fmod(position, static_cast<float>(_count));
    return rest < 0 ? rest + static_cast<float>(_count) : rest;
}

void Scroller::SetItemCount(int count) { _count = count; }

void Scroller::MoveTo(float position)
{
    if (position == _position) return;
    _position = position;
    _moved.OnNext(position);
}

void Scroller::JumpTo(int index)
{
    if (index < 0 || index >= _count) return;
    if (_tween) _tween->Kill();
    _speed = 0;
    // The selection is told before the position moves, and also when the index is the present one.
    _selected.OnNext(index);
    MoveTo(static_cast<float>(index));
}

void Scroller::ScrollTo(int index, float seconds, Ease ease)
{
    if (_count < 1) return;
    if (_tween) _tween->Kill();
    _speed = 0;
    float way = static_cast<float>(index) - _position;
    if (_loop) {
        // The shorter way round.
        way = Wrapped(way);
        // With 10 items, going from 9 to 1 is a way of -8, wrapped to 2, so the position runs on
        // to 11. From 1 to 9 the way is 8, which becomes -2.
        if (way > static_cast<float>(_count) / 2) way -= static_cast<float>(_count);
    }
    _selected.OnNext(static_cast<int>(Wrapped(static_cast<float>(index))));
    _tween = TweenValue<float>(
        this, [this] { return _position; }, _position + way, seconds, [this](float now) { MoveTo(now); });
    _tween->SetEase(ease)->SetClock(Clock::Real);  // menus move while the game pauses
}

// ---- The finger ----

float Scroller::Along(const PointerEvent& event) const
{
    const Vector2 at = Frame().ToLocal(event.position);
    const float length = _itemLength > 0 ? _itemLength : _vertical ? Frame().Height() : Frame().Width();
    // Local y grows upwards, so it is negated: a finger that goes up or left raises the position,
    // because Drag subtracts this.
    return (_vertical ? -at.y : at.x) / std::max(1.0f, length);
}

void Scroller::PointerDown(const PointerEvent& event)
{
    if (_draggable && _tween) _tween->Kill();
    _speed = 0;
    TouchArea::PointerDown(event);
}

void Scroller::PointerUp(const PointerEvent& event)
{
    // EndDrag comes before PointerUp and may have started a tween, which a second Settle would
    // start anew.
    const bool isOnItsWay = _tween && _tween->IsActive();  // after a drag
    if (!_isDragging && !isOnItsWay) Settle();             // it had held what was gliding
    TouchArea::PointerUp(event);
}

void Scroller::BeginDrag(const PointerEvent& event)
{
    _isDragging = true;
    _grip = _position + Along(event);
    _last = _position;
    TouchArea::BeginDrag(event);
}

void Scroller::Drag(const PointerEvent& event)
{
    float to = _grip - Along(event);
    const float end = static_cast<float>(std::max(0, _count - 1));
    // Beyond an end only 0.4 of the way counts: with 5 items, a finger that asks for 5 gets 4.4.
    if (!_loop) to = to < 0 ? to * 0.4f : to > end ? end + (to - end) * 0.4f : to;
    MoveTo(to);
    TouchArea::Drag(event);
}

void Scroller::EndDrag(const PointerEvent& event)
{
    _isDragging = false;
    if (!_inertia) _speed = 0;
    Settle();
    TouchArea::EndDrag(event);
}

// Lets it glide, or leads it to the item where the gliding would end.
void Scroller::Settle()
{
    const bool isBeyond = !_loop && (_position < 0 || _position > static_cast<float>(_count - 1));
    if (_count < 1 || (!_snap && !isBeyond)) return;
    // The speed carries it at most one item further: at 2.3 with 4 items in a second it goes to 3,
    // at rest to 2.
    float to = std::round(_position + std::clamp(_speed * 0.25f, -1.0f, 1.0f));
    if (!_loop) to = std::clamp(to, 0.0f, static_cast<float>(_count - 1));
    if (to == _position) return;
    ScrollTo(static_cast<int>(Wrapped(to)), SnapTime);
}

void Scroller::OnUpdate()
{
    const float seconds = Time().unscaledDelta;
    if (_isDragging) {
        // The speed nears the one measured in this frame by a share, 0.4 at 0.02 seconds, so one
        // jerky frame doesn't decide the glide.
        if (seconds > 0) _speed += ((_position - _last) / seconds - _speed) * std::min(1.0f, seconds * 20);
        _last = _position;
    } else if (_speed != 0) {
        _speed *= std::pow(Glide, seconds);
        const float end = static_cast<float>(std::max(0, _count - 1));
        MoveTo(_loop ? _position + _speed * seconds : std::clamp(_position + _speed * seconds, 0.0f, end));
        // The decay alone would hardly reach zero, and IsMoving would stay true.
        if (std::abs(_speed) < 0.02f) _speed = 0;
    }
}

void Scroller::OnDisable()
{
    _isDragging = false;
    _speed = 0;
}

}
