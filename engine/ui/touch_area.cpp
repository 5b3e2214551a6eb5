/*
 * Passes each touch call on to a stream of the same kind. The streams are made together when one
 * is first asked for; until then the calls do nothing and the area holds only an empty pointer.
 */
#include "engine/ui/touch_area.h"

namespace engine {

FIELDS(TouchArea, BASE(Graphic))

TouchArea::Events& TouchArea::Told() const
{
    if (!_events) _events = std::make_unique<Events>();
    return *_events;
}

void TouchArea::PointerDown(const PointerEvent& event)
{
    if (_events) _events->down.OnNext(event);
}
void TouchArea::PointerUp(const PointerEvent& event)
{
    if (_events) _events->up.OnNext(event);
}
void TouchArea::PointerExit(const PointerEvent& event)
{
    if (_events) _events->exit.OnNext(event);
}
void TouchArea::PointerClick(const PointerEvent& event)
{
    if (_events) _events->click.OnNext(event);
}
void TouchArea::BeginDrag(const PointerEvent& event)
{
    if (_events) _events->beginDrag.OnNext(event);
}
void TouchArea::Drag(const PointerEvent& event)
{
    if (_events) _events->drag.OnNext(event);
}
void TouchArea::EndDrag(const PointerEvent& event)
{
    if (_events) _events->endDrag.OnNext(event);
}

bool TouchArea::TakesDrags() const
{
    // Having streams isn't enough, since asking for one makes them all. Without a listener to a
    // drag stream, the drag is left to an area further out.
    return _events &&
           (_events->beginDrag.HasObservers() || _events->drag.HasObservers() || _events->endDrag.HasObservers());
}

}
