#pragma once

#include <memory>

#include "engine/input/pointer.h"
#include "engine/rx/subject.h"
#include "engine/ui/graphic.h"

namespace engine {

// A rectangle that answers to fingers, and keeps them from what lies below. It draws nothing itself.
//
// A touch goes to the uppermost graphic under the finger, and from there to the nearest touch area above it in the
// tree. Drags go to the nearest one that takes them that way, which may lie further out: a button in a scroll view is
// pressed, and the view scrolls. The button then hears no click.
class TouchArea : public Graphic {
public:
    Stream<PointerEvent> OnPointerDown() const { return Told().down; }
    Stream<PointerEvent> OnPointerUp() const { return Told().up; }      // also outside, where it went down here
    Stream<PointerEvent> OnPointerExit() const { return Told().exit; }  // a held finger left it
    Stream<PointerEvent> OnBeginDrag() const { return Told().beginDrag; }
    Stream<PointerEvent> OnDrag() const { return Told().drag; }

    void Draw(Painter&, const Rect&) override {}

    // Called by the input. Who overrides them calls the base, which tells the streams.
    virtual void PointerDown(const PointerEvent& event);
    virtual void PointerUp(const PointerEvent& event);
    virtual void PointerExit(const PointerEvent& event);
    virtual void PointerClick(const PointerEvent& event);
    virtual void BeginDrag(const PointerEvent& event);
    virtual void Drag(const PointerEvent& event);
    virtual void EndDrag(const PointerEvent& event);
    virtual bool TakesDrags() const;                      // by default when somebody listens to them
    virtual bool Follows(Vector2) const { return true; }  // a finger that goes this way; else one further out may

private:
    struct Events {
        Subject<PointerEvent> down, up, exit, click, beginDrag, drag, endDrag;
    };
    Events& Told() const;

    mutable std::unique_ptr<Events> _events;  // made when somebody asks
};

}
