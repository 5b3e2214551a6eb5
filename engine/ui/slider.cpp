/*
 * Keeps a value within a range, moves it with the finger and draws it as a gauge with a knob or as
 * a plain bar. New values pass through Fitting; SetValue then tells the subclass and after it the
 * stream, while SetValueSilently tells nobody. Follow and Draw both count the way as the width
 * less one knob, so the knob's middle stays under the finger.
 */
#include "engine/ui/slider.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/rectangle.h"

namespace engine {

FIELDS(Slider, BASE(Selectable), _minimum, _maximum, _value, _wholeNumbers, _hasHandle, _style)

namespace {

constexpr float Knob = 48;
constexpr float Bar = 20;

}

Stream<float> Slider::Values()
{
    // Defer reads the value when somebody subscribes, not when Values is called.
    return Defer([this] { return OnValueChanged().StartWith(_value); });
}

float Slider::Fitting(float value) const
{
    if (_wholeNumbers) value = std::round(value);
    // Cutting comes after rounding, so 2.5 in a range from 0 to 2.5 rounds to 3 and ends at 2.5.
    // The range may run backwards, but clamp needs its lower bound first.
    return std::clamp(value, std::min(_minimum, _maximum), std::max(_minimum, _maximum));
}

void Slider::SetValueSilently(float value) { _value = Fitting(value); }

void Slider::SetValue(float value)
{
    value = Fitting(value);
    if (value == _value) return;
    _value = value;
    const Ref<Slider> self(this);
    ValueChanged();
    // ValueChanged may have destroyed this slider, and then its stream must not be touched.
    if (self) _changed.OnNext(_value);
}

void Slider::SetRange(float minimum, float maximum)
{
    _minimum = minimum;
    _maximum = maximum;
    // Fits the present value to the new range: 8 becomes 5 in a range from 0 to 5, and listeners
    // hear it.
    SetValue(_value);
}

float Slider::NormalizedValue() const { return _maximum == _minimum ? 0 : (_value - _minimum) / (_maximum - _minimum); }

void Slider::PointerDown(const PointerEvent& event)
{
    Selectable::PointerDown(event);
    Follow(event);
}
void Slider::Drag(const PointerEvent& event)
{
    Selectable::Drag(event);
    Follow(event);
}

void Slider::Follow(const PointerEvent& event)
{
    const Rect area = Frame().Area();
    if (!_hasHandle || !CanBeUsed() || area.width <= Knob) return;
    // In an area 248 wide, a finger 124 from the left gives (124 - 24) / 200 = 0.5.
    const float share = (Frame().ToLocal(event.position).x - area.x - Knob / 2) / (area.width - Knob);
    SetValue(_minimum + std::clamp(share, 0.0f, 1.0f) * (_maximum - _minimum));
}

void Slider::Draw(Painter& painter, const Rect& area)
{
    const float share = NormalizedValue();
    const Look look = CurrentLook() == Look::Disabled ? Look::Disabled : Look::Normal;
    if (!_hasHandle) {
        painter.Panel(_style, area);
        const auto scope = painter.Keep();
        // The fill is drawn at full size and clipped, so its shape isn't squeezed at small values.
        painter.Clip({area.x, area.y, area.width * share, area.height});
        if (share > 0) painter.Panel(_style + "-fill", area, look, Color());
        return;
    }
    const Rect bar{area.x, area.Center().y - Bar / 2, area.width, Bar};
    const float at = area.x + share * (area.width - Knob);
    painter.Panel(_style, bar);
    {
        const auto scope = painter.Keep();
        // The fill ends under the knob's middle. The scope closes before the knob is drawn, else
        // the knob would be clipped too.
        painter.Clip({bar.x, bar.y, at + Knob / 2 - bar.x, bar.height});
        painter.Panel(_style + "-fill", bar, look, Color());
    }
    painter.Panel("knob", {at, area.Center().y - Knob / 2, Knob, Knob}, CurrentLook());
}

}
