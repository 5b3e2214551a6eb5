/*
 * Settles the edge cases of converting and comparing numbers.
 */
#include "engine/core/numbers.h"

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <limits>

namespace engine {

std::int32_t ToInt32(double value)
{
    using Limits = std::numeric_limits<std::int32_t>;
    return std::isnan(value) ? 0 : static_cast<std::int32_t>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

bool NearlyEqual(float a, float b)
{
    // Around 1000 differences below 0.001 pass; the second bound makes two zeros equal.
    return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * FLT_TRUE_MIN);
}

}
