#include "game/rules/draw.h"

#include <numeric>

namespace Orvane::Rules {

std::int64_t TotalWeight(const std::vector<int>& weights)
{
    return std::accumulate(weights.begin(), weights.end(), std::int64_t{0});
}

int IndexAt(const std::vector<int>& weights, std::int64_t point)
{
    for (std::size_t i = 0; i < weights.size(); ++i) {
        point -= weights[i];
        if (point < 0) return static_cast<int>(i);
    }
    return -1;
}

}
