#pragma once

#include <cstdint>
#include <vector>

namespace Orvane::Models {
struct GrowthData;
struct GrowthPlayerGroup;
}

// Levels by experience, which only grows, and what a character's growth costs.
namespace Orvane::Rules {

// From 1 on, and at most the last of the table.
int CharacterLevel(const std::vector<Models::GrowthData>& growth, int experience);
int PlayerLevel(const std::vector<Models::GrowthPlayerGroup>& levels, std::int64_t experience);

// Where a character comes to with more experience, and the coins for it. What passes its highest level is lost, and
// costs nothing.
struct Growth {
    int EXP = 0;
    int LV = 0;
    int Cost = 0;
};
Growth Grow(const std::vector<Models::GrowthData>& growth, int experience, int more, int maxLevel);

// The coins for all of the way from level 1. Between two levels they rise evenly and are rounded up.
int CostUpTo(const std::vector<Models::GrowthData>& growth, int experience);

}
