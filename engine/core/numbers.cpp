#include "engine/core/numbers.h"

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <limits>

namespace engine {

namespace {

template<class T> T Saturate(double value)
{
    // The largest 64-bit integer has no double of its own: the first one beyond it marks the end.
    constexpr double end = static_cast<double>(std::numeric_limits<T>::max() / 2 + 1) * 2;
    if (std::isnan(value)) return 0;
    if (value >= end) return std::numeric_limits<T>::max();
    if (value <= -end) return std::numeric_limits<T>::min();
    return static_cast<T>(value);
}

}

std::int32_t ToInt32(double value) { return Saturate<std::int32_t>(value); }
std::int64_t ToInt64(double value) { return Saturate<std::int64_t>(value); }

double RoundHalfEven(double value)
{
    const double below = std::floor(value);
    const double rest = value - below;
    if (rest == 0.5) return std::fmod(below, 2) == 0 ? below : below + 1;
    return rest < 0.5 ? below : below + 1;
}

bool NearlyEqual(float a, float b)
{
    return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * FLT_TRUE_MIN);
}

}
