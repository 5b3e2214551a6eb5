/*
 * Turns a finger's place along the bar into a value from 0 to 1 and draws the handle there. A
 * press notes where in the handle the finger holds it, and later drags subtract that grip, so
 * PointerDown has to come before Drag. The handle covers a share of the bar, and the value spans
 * only what is left.
 */
#include "engine/ui/scrollbar.h"

#include <algorithm>

#include "engine/ui/rectangle.h"

namespace engine {

FIELDS(Scrollbar, BASE(Selectable), _value, _handleSize, _vertical)

void Scrollbar::SetValueSilently(float value) { _value = std::clamp(value, 0.0f, 1.0f); }

void Scrollbar::SetValue(float value)
{
    value = std::clamp(value, 0.0f, 1.0f);
    if (value == _value) return;
    _value = value;
    _changed.OnNext(_value);
}

void Scrollbar::SetHandleSize(float size) { _handleSize = std::clamp(size, 0.1f, 1.0f); }  // fingers must find it

float Scrollbar::PlaceOf(const PointerEvent& event) const
{
    const Rect area = Frame().Area();
    const Vector2 at = Frame().ToLocal(event.position);
    return _vertical ? (at.y - area.y) / std::max(1.0f, area.height) : (at.x - area.x) / std::max(1.0f, area.width);
}

void Scrollbar::PointerDown(const PointerEvent& event)
{
    Selectable::PointerDown(event);
    // A finger beside the handle takes it by its middle.
    const float inHandle = PlaceOf(event) - _value * (1 - _handleSize);
    // With value 0.5 and handle size 0.2 the handle starts at 0.4. A finger at 0.45 gets grip
    // 0.05; one at 0.9 is beside it and gets 0.1.
    _grip = inHandle >= 0 && inHandle <= _handleSize ? inHandle : _handleSize / 2;
    Follow(event);
}
void Scrollbar::Drag(const PointerEvent& event)
{
    Selectable::Drag(event);
    Follow(event);
}

void Scrollbar::Follow(const PointerEvent& event)
{
    // A handle of full size has nowhere to go, and the division would be by zero.
    if (CanBeUsed() && _handleSize < 1) SetValue((PlaceOf(event) - _grip) / (1 - _handleSize));
}

void Scrollbar::Draw(Painter& painter, const Rect& area)
{
    if (_handleSize >= 1) return;  // all is in view
    painter.Panel("scrollbar", area);
    const float at = _value * (1 - _handleSize);
    // Here y runs downwards, unlike in PlaceOf: value 1 puts a standing handle at area.y, the top.
    const Rect handle =
        _vertical ? Rect{area.x, area.y + area.height * (1 - at - _handleSize), area.width, area.height * _handleSize}
                  : Rect{area.x + area.width * at, area.y, area.width * _handleSize, area.height};
    painter.Panel("scrollbar-handle", handle, CurrentLook());
}

}
