#pragma once

#include <vector>

#include "engine/input/pointer.h"
#include "engine/object/object.h"
#include "engine/rx/subscription.h"

namespace engine {

class Entity;
class Gesture;
class Graphic;
class InputField;
class Rectangle;
class TouchArea;

// Finds what lies under a finger and tells it.
class Touches {
public:
    Touches();
    static Touches& Current();

    // Everything under a point of the screen that catches touches, the uppermost first.
    std::vector<Ref<Graphic>> At(Vector2 screenPoint) const;

    // The touch area that a tap there would reach, or none.
    Ref<TouchArea> TargetAt(Vector2 screenPoint) const;

    // False if a finger there was meant for something else: the second tap of two, where the first has uncovered the
    // area.
    bool IsMeant(const Ref<TouchArea>& area, Vector2 screenPoint) const;

    void Edit(const Ref<InputField>& field);  // what the keyboard writes to

    Life life;

private:
    struct Touch {
        int id;
        Ref<TouchArea> pressed;
        Ref<TouchArea> dragged;
        std::vector<Ref<Gesture>> gestures;
        Vector2 pressPosition;
        Vector2 position;
        bool isInside = true;
        bool isDragging = false;
    };

    void Handle(const Pointer& pointer);
    void Begin(const Pointer& pointer);
    void BeginDrag(Touch& touch, const PointerEvent& event);
    void Move(Touch& touch, const PointerEvent& event);
    void End(Touch touch, const PointerEvent& event, bool isCancelled);

    std::vector<Touch> _touches;
    struct Tap {
        Ref<TouchArea> target;
        Vector2 position;
        double time = -1;
    };
    Tap _lastTap;
    Ref<InputField> _edited;
};

}
