#pragma once

#include <cstdint>
#include <vector>

// Draws by weight. The point between 0 and the total, which lies outside, comes from whoever draws.
namespace Orvane::Rules {

std::int64_t TotalWeight(const std::vector<int>& weights);
int IndexAt(const std::vector<int>& weights, std::int64_t point);  // -1 beyond the total

}
