#include "engine/scenery/view.h"

#include <cmath>

#include "engine/core/numbers.h"

namespace engine {

FIELDS(Eye, at, horizon, feet, scale, distance, pitch, shift, roll)

Eye LerpUnclamped(const Eye& from, const Eye& to, float share)
{
    const auto between = [share](const auto& a, const auto& b) { return a + (b - a) * share; };
    return {.at = between(from.at, to.at),
            .horizon = between(from.horizon, to.horizon),
            .feet = between(from.feet, to.feet),
            .scale = between(from.scale, to.scale),
            .distance = between(from.distance, to.distance),
            .pitch = between(from.pitch, to.pitch),
            .shift = between(from.shift, to.shift),
            .roll = between(from.roll, to.roll)};
}

View::View(const Eye& eye, const Bend& bend, float middle)
    : _sine(std::sin(eye.pitch * DegreesToRadians)),
      _cosine(std::cos(eye.pitch * DegreesToRadians)),
      _lens(eye.scale * eye.distance),
      _eye(eye.at),
      _bend(bend)
{
    // High enough that the feet show as far below the horizon as they should.
    const float height = (eye.feet - eye.horizon) / eye.scale * _cosine;
    _eye += {0, height, -(eye.distance - height * _sine) / _cosine};
    _middle = {middle + eye.shift.x, eye.horizon + eye.shift.y + _lens * _sine / _cosine};
}

}
