/*
 * Snaps the slider to a step, turns its position into a value between MinValue and MaxValue, and
 * tells the label and the listeners.
 */
#include "tools/debugger/debug_select_slider.h"

#include <algorithm>
#include <cmath>

#include "engine/core/text.h"

namespace Orvane {

FIELDS(DebugSelectSlider, BASE(engine::Slider), StepCount, MaxValue, MinValue, MaxText, MinText, Text,
       BeforeValueString, AfterValueString)

// To the nearest step; from the middle between two to the even one.
void DebugSelectSlider::ValueChanged()
{
    const auto steps = static_cast<float>(std::max(StepCount, 1));
    // With 10 steps, 0.27 becomes 2.7, then 3, then 0.3.
    SetValueSilently(std::nearbyint(Value() * steps) / steps);
    const float value = MinValue + (MaxValue - MinValue) * Value();
    // Moves that end on the same step stop here.
    if (value == _nowValue) return;
    _nowValue = value;
    Text->SetText(BeforeValueString + engine::FormatNumber(value, "F2") + AfterValueString);
    _selected.OnNext(value);
}

}
