#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/random.h"

// Draws by weight, from the source of whoever draws.
namespace Orvane::Rules {

std::int64_t TotalWeight(const std::vector<int>& weights);
int Draw(engine::RandomSource& random, const std::vector<int>& weights);  // an index; -1 if there is nothing to draw

}
