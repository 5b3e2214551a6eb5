/*
 * Evaluates a curve piece by piece with cubic Hermite polynomials and describes it to the field
 * system as a plain list of keys.
 */
#include "engine/core/curve.h"

#include <algorithm>
#include <cmath>

#include "engine/core/fields.h"

namespace engine {

FIELDS(CurveKey, time, value, inTangent, outTangent)

void Curve::Describe(Type& type)
{
    // The keys are all that a curve consists of, so its address is theirs.
    static_assert(sizeof(Curve) == sizeof(keys));
    // The assignment below replaces the whole description, so the curve's own copy is saved first.
    const auto copy = type.copy;
    type = TypeOf<std::vector<CurveKey>>();
    type.info = &typeid(Curve);
    type.copy = copy;
}

float Curve::Evaluate(float time) const
{
    if (keys.empty()) return 0;
    // The first key later than time. This keeps length above 0 below, even where keys share a
    // time.
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float time, const CurveKey& key) { return time < key.time; });
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;

    const CurveKey& from = next[-1];
    const CurveKey& to = *next;
    if (std::isinf(from.outTangent) || std::isinf(to.inTangent)) return from.value;
    const float length = to.time - from.time;
    const float t = (time - from.time) / length;
    const float u = 1 - t;
    // Tangents are slopes per unit of time, so length scales them to the piece. With flat tangents
    // from 0 to 1, t = 0.5 gives 0.25 * 2 * 1 = 0.5.
    return u * u * ((1 + 2 * t) * from.value + t * length * from.outTangent) +
           t * t * ((3 - 2 * t) * to.value - u * length * to.inTangent);
}

}
