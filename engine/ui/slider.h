#pragma once

#include "engine/ui/selectable.h"

namespace engine {

// A value within a range, moved by a finger or shown as a progress bar. It draws itself: a gauge, and a handle where it
// may be moved.
class Slider : public Selectable {
public:
    float Value() const { return _value; }
    void SetValue(float value);  // cut to the range
    void SetValueSilently(float value);
    float Maximum() const { return _maximum; }
    void SetRange(float minimum, float maximum);
    float NormalizedValue() const;  // 0 to 1

    Stream<float> OnValueChanged() const { return _changed; }  // the changes to come
    Stream<float> Values();                                    // the present value first

    void PointerDown(const PointerEvent& event) override;
    void Drag(const PointerEvent& event) override;
    bool TakesDrags() const override { return true; }
    bool CatchesTouches() const override { return _hasHandle; }
    void Draw(Painter& painter, const Rect& area) override;

protected:
    virtual void ValueChanged() {}  // before the listeners

private:
    void Follow(const PointerEvent& event);
    float Fitting(float value) const;

    float _minimum = 0;
    float _maximum = 1;
    float _value = 0;
    bool _wholeNumbers = false;
    bool _hasHandle = true;  // false for a progress bar, which fingers don't move
    std::string _style = "gauge";
    Subject<float> _changed;
};

}
