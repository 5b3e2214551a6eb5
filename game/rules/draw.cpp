/*
 * Draws an index in proportion to its weight, by taking a random point below the total and
 * subtracting weights until it drops below zero.
 */
#include "game/rules/draw.h"

#include <limits>
#include <numeric>

namespace Orvane::Rules {

std::int64_t TotalWeight(const std::vector<int>& weights)
{
    return std::accumulate(weights.begin(), weights.end(), std::int64_t{0});
}

int Draw(engine::RandomSource& random, const std::vector<int>& weights)
{
    const auto total = TotalWeight(weights);
    if (total <= 0) return -1;
    // A larger total needs more than 32 random bits, so two numbers are put together.
    const bool isSmall = total <= std::numeric_limits<std::int32_t>::max();
    std::int64_t point = isSmall ? random.Range(0, static_cast<std::int32_t>(total))
                                 : (std::int64_t{random.Next() >> 1} << 32 | random.Next()) % total;
    for (std::size_t i = 0; i < weights.size(); ++i) {
        // For weights 2, 0, 3 the points 0 and 1 give index 0, and 2 to 4 give index 2; a zero is
        // never hit.
        point -= weights[i];
        if (point < 0) return static_cast<int>(i);
    }
    return -1;
}

}
