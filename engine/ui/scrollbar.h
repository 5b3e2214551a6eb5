#pragma once

#include "engine/ui/selectable.h"

namespace engine {

// Shows and moves the position of a scroll view: 0 is the bottom or left end, 1 the top or right one.
class Scrollbar : public Selectable {
public:
    float Value() const { return _value; }
    void SetValue(float value);
    void SetValueSilently(float value);
    void SetHandleSize(float size);

    Stream<float> OnValueChanged() const { return _changed; }

    void PointerDown(const PointerEvent& event) override;
    void Drag(const PointerEvent& event) override;
    bool TakesDrags() const override { return true; }
    void Draw(Painter& painter, const Rect& area) override;

private:
    float PlaceOf(const PointerEvent& event) const;  // along the bar, from 0 to 1
    void Follow(const PointerEvent& event);

    float _value = 1;
    float _handleSize = 0.2f;
    bool _vertical = true;
    float _grip = 0;  // where in the handle the finger holds it
    Subject<float> _changed;
};

}
