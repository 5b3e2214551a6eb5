/*
 * Scrolls Content by changing its place.position: by finger, by glide, by spring or from a
 * scrollbar. Corner, Room and Overshoot measure the content against the view, and the other steps
 * reckon from them. A drag places the content directly, while OnLateUpdate measures its speed;
 * after release the same method lets it glide and brings it back within its ends. Tell then passes
 * the result to the scrollbars and to whoever listens.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/rx/time.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scrollbar.h"

namespace engine {

FIELDS(ScrollView, BASE(TouchArea), _horizontal, _vertical, _inertia, _elastic, Content, Viewport, VerticalScrollbar,
       HorizontalScrollbar)

namespace {

constexpr float Glide = 0.135f;     // of the speed is left after a second
constexpr float SpringTime = 0.1f;  // until two thirds of an overshoot are gone

// Beyond its ends the content follows ever less, and never further than the view's length.
float Rubber(float beyond, float length)
{
    // In a view 100 long, a pull of 100 beyond the end shows as 100 * (1 - 1 / 1.55), about 35.
    return (1 - 1 / (std::abs(beyond) * 0.55f / std::max(1.0f, length) + 1)) * length * (beyond < 0 ? -1.0f : 1.0f);
}

}

const Rectangle& ScrollView::View() const { return Viewport ? *Viewport : Frame(); }

void ScrollView::OnCreate()
{
    // A Content already set is kept; otherwise the first child with a rectangle serves.
    if (!Content) {
        for (const auto* child : View().Self().Children()) {
            Content = child->Get<Rectangle>();
            if (Content) break;
        }
    }
    if (VerticalScrollbar) {
        VerticalScrollbar->OnValueChanged().Subscribe([this](float at) { SetVerticalPosition(at); }).AddTo(this);
    }
    if (HorizontalScrollbar) {
        HorizontalScrollbar->OnValueChanged().Subscribe([this](float at) { SetHorizontalPosition(at); }).AddTo(this);
    }
}

void ScrollView::SetDirections(bool horizontal, bool vertical)
{
    _horizontal = horizontal;
    _vertical = vertical;
}

// ---- Where the content is ----

Vector2 ScrollView::Corner() const
{
    const Rect area = Content->Area(), view = View().Area();
    const Transform& place = Content->Place();
    // The content's lower left corner, seen from the view's. This takes the content's position as
    // relative to the view's pivot.
    return Vector2(place.position) + area.Position() * Vector2(place.scale) - view.Position();
}

Vector2 ScrollView::Room() const
{
    const Vector2 room = Content->Size() * Vector2(Content->Place().scale) - View().Size();
    return {std::max(0.0f, room.x), std::max(0.0f, room.y)};
}

Vector2 ScrollView::Overshoot() const
{
    const Vector2 corner = Corner(), room = Room();
    const Vector2 size = Content->Size() * Vector2(Content->Place().scale), view = View().Size();
    const auto beyond = [](float at, float room, float rest) {
        // Content of 1000 in a view of 400 has room 600, so its corner may lie from -600 to 0: 30
        // is 30 beyond, -650 is -50. Without room there is just one resting place.
        return room > 0 ? at - std::clamp(at, -room, 0.0f) : at - rest;
    };
    // Content that is shorter than the view lies at its upper left.
    return {beyond(corner.x, room.x, 0), beyond(corner.y, room.y, view.y - size.y)};
}

void ScrollView::MoveBy(Vector2 way)
{
    Vector3& position = Content->Place().position;
    if (_horizontal) position.x += way.x;
    if (_vertical) position.y += way.y;
}

Vector2 ScrollView::NormalizedPosition() const
{
    if (!Content) return {0, 1};
    const Vector2 room = Room(), corner = Corner();
    // 0 is the left or lower end, 1 the right or upper one. Content without room counts as left
    // and top.
    return {room.x > 0 ? -corner.x / room.x : 0, room.y > 0 ? -corner.y / room.y : 1};
}

void ScrollView::SetNormalizedPosition(Vector2 position)
{
    if (!Content) return;
    _speed = {};
    const Vector2 room = Room(), corner = Corner();
    Vector3& at = Content->Place().position;
    // Moves by what the wanted corner differs from the present one: 0.25 of room 600 wants -150,
    // so from -600 it goes 450.
    if (room.x > 0) at.x += -position.x * room.x - corner.x;
    if (room.y > 0) at.y += -position.y * room.y - corner.y;
}
void ScrollView::SetVerticalPosition(float position) { SetNormalizedPosition({NormalizedPosition().x, position}); }
void ScrollView::SetHorizontalPosition(float position) { SetNormalizedPosition({position, NormalizedPosition().y}); }

// ---- The finger ----

void ScrollView::PointerDown(const PointerEvent& event)
{
    _speed = {};  // it holds what was gliding
    TouchArea::PointerDown(event);
}

void ScrollView::BeginDrag(const PointerEvent& event)
{
    _isDragged = true;
    // Measured in the frame, which stays still while the content moves under the finger.
    if (Content) _grip = Vector2(Content->Place().position) - Frame().ToLocal(event.position);
    TouchArea::BeginDrag(event);
}

void ScrollView::Drag(const PointerEvent& event)
{
    if (Content && _isDragged) {
        const Vector2 wanted = _grip + Frame().ToLocal(event.position);
        // First all the way to the finger, then back by what the rubber takes off. Each event
        // starts from the grip again, so the squeeze doesn't add up. Without elastic the content
        // stops at its end.
        MoveBy(wanted - Vector2(Content->Place().position));
        const Vector2 beyond = Overshoot(), view = View().Size();
        const Vector2 follows = _elastic ? Vector2{Rubber(beyond.x, view.x), Rubber(beyond.y, view.y)} : Vector2();
        MoveBy(follows - beyond);
    }
    TouchArea::Drag(event);
}

void ScrollView::EndDrag(const PointerEvent& event)
{
    _isDragged = false;
    _springs = _elastic;
    if (!_inertia) _speed = {};
    TouchArea::EndDrag(event);
}

void ScrollView::OnDisable()
{
    // Otherwise a drag cut short would keep OnLateUpdate from gliding and springing after the next
    // enabling.
    _isDragged = false;
    _speed = {};
}

// ---- Each frame ----

void ScrollView::OnLateUpdate()
{
    if (!Content) return;
    const float seconds = Time().unscaledDelta;
    const Vector2 before(Content->Place().position);
    if (_isDragged) {
        // Smooths the speed over several frames, a third of the new value at 60 frames a second,
        // so that one uneven frame doesn't decide the glide. A frame without time would divide by
        // zero.
        if (seconds > 0) _speed = Lerp(_speed, (before - _last) / seconds, std::min(1.0f, seconds * 20));
    } else {
        const Vector2 beyond = Overshoot();
        // A power of the time makes the slowing independent of the frame rate.
        _speed *= std::pow(Glide, seconds);
        // Beyond an end the glide stops on that axis, so it doesn't work against the way back.
        if (std::abs(beyond.x) > 0.01f) _speed.x = 0;
        if (std::abs(beyond.y) > 0.01f) _speed.y = 0;
        // The power alone would never reach zero.
        if (_speed.Length() < 10) _speed = {};
        MoveBy(_speed * seconds);
        // What a finger pulled springs back; what lies beyond because the content has changed is put right at once.
        _springs = _springs && beyond.Length() > 0.5f;
        // The spring takes about 15 percent of the overshoot in a frame of a sixtieth of a second;
        // the factor 1 takes it all.
        MoveBy(beyond * -(_springs ? 1 - std::exp(-seconds / SpringTime) : 1.0f));
    }
    _last = Vector2(Content->Place().position);
    Tell();
}

void ScrollView::Tell()
{
    const Vector2 now = NormalizedPosition();
    const Vector2 size = Content->Size(), view = View().Size();
    const Vector2 share{view.x / std::max(1.0f, size.x), view.y / std::max(1.0f, size.y)};
    if (now == _told && share == _toldShare) return;
    // A new share alone, as when the content grows, updates the bars but isn't announced as
    // scrolling.
    const bool hasMoved = now != std::exchange(_told, now);
    _toldShare = share;
    for (const auto& [bar, length, at] :
         {std::tuple(VerticalScrollbar, share.y, now.y), {HorizontalScrollbar, share.x, now.x}}) {
        if (!bar) continue;
        bar->SetHandleSize(length);
        // A change that the bar announces leads to SetNormalizedPosition, which would end the
        // glide.
        bar->SetValueSilently(at);
    }
    if (hasMoved) _scrolled.OnNext(now);
}

}
