/*
 * Finds levels in tables of starting experience and prices the way between them. Both level
 * functions share one binary search, so the rows must be sorted by experience. Grow caps the
 * experience first and then charges the difference of two CostUpTo results.
 */
#include "game/rules/levels.h"

#include <algorithm>
#include <cmath>

#include "game/data/tables/growth_tables.h"

namespace Orvane::Rules {

namespace {

// The rows before the first one that starts later are the levels reached. With starts 0, 100 and
// 250, an experience of 100 gives level 2. An empty table gives 1.
template<class Row, class Value> int LevelOf(const std::vector<Row>& rows, Value Row::* start, std::int64_t experience)
{
    const auto next = std::upper_bound(rows.begin(), rows.end(), experience,
                                       [=](std::int64_t reached, const Row& row) { return reached < row.*start; });
    return std::max(1, static_cast<int>(next - rows.begin()));
}

}

int CharacterLevel(const std::vector<Models::GrowthData>& growth, int experience)
{
    return LevelOf(growth, &Models::GrowthData::EXP, experience);
}

int PlayerLevel(const std::vector<Models::GrowthPlayerGroup>& levels, std::int64_t experience)
{
    return LevelOf(levels, &Models::GrowthPlayerGroup::Experience, experience);
}

Growth Grow(const std::vector<Models::GrowthData>& growth, int experience, int more, int maxLevel)
{
    if (growth.empty()) return {experience, 1, 0};
    const int highest = std::clamp(maxLevel, 1, static_cast<int>(growth.size()));
    // A character already past the cap keeps its experience and pays nothing, since the bound is
    // never below what it has.
    const std::int64_t most = std::max(experience, growth[static_cast<std::size_t>(highest) - 1].EXP);
    // The sum is taken in 64 bits so that it can't overflow before it is cut; a negative gain
    // counts as 0.
    const int reached = static_cast<int>(std::min(std::int64_t{experience} + std::max(more, 0), most));
    return {reached, std::min(CharacterLevel(growth, reached), highest),
            CostUpTo(growth, reached) - CostUpTo(growth, experience)};
}

int CostUpTo(const std::vector<Models::GrowthData>& growth, int experience)
{
    if (growth.empty()) return 0;
    const auto level = static_cast<std::size_t>(CharacterLevel(growth, experience));
    // The last level has no next row to interpolate towards.
    if (level == growth.size()) return growth.back().Cost;
    const auto& from = growth[level - 1];
    const auto& to = growth[level];
    const double share = static_cast<double>(experience - from.EXP) / (to.EXP - from.EXP);
    return from.Cost + static_cast<int>(std::ceil(share * (to.Cost - from.Cost)));
}

}
