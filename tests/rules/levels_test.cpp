/*
 * Checks how experience turns into levels and what the way there costs, with the highest level
 * cutting off the gain.
 */
#include "game/rules/levels.h"

#include <gtest/gtest.h>

#include "game/data/tables/growth_tables.h"

using namespace Orvane;

TEST(Levels, GrowUpToTheHighestAndCostWhatTheWayIs)
{
    const std::vector<Models::GrowthData> growth{
        {.LV = 1, .EXP = 0, .Cost = 0}, {.LV = 2, .EXP = 100, .Cost = 50}, {.LV = 3, .EXP = 300, .Cost = 251}};

    struct Case {
        int experience, more, maxLevel, reached, level, cost;
    };
    // Cost is spread evenly over the experience between two levels and rounded up at both ends
    // before subtracting: 200 lies halfway from 100 to 300, so 50 + 201 / 2 = 150.5 becomes 151,
    // and less 50 for the start that makes 101. In the last case the sum of experience passes 32
    // bits.
    for (const auto& [experience, more, maxLevel, reached, level, cost] : {
             Case{0, 99, 3, 99, 1, 50},  // 49.5
             Case{0, 100, 3, 100, 2, 50},
             Case{99, 101, 3, 200, 2, 101},  // 150.5 - 49.5, each rounded up
             Case{0, 5000, 2, 100, 2, 50},   // what passes the highest level is lost
             Case{300, 1, 3, 300, 3, 0},
             Case{200, 50, 1, 200, 1, 0},  // beyond a highest level that sank
             Case{1, 2147483647, 3, 300, 3, 250},
         }) {
        const auto grown = Rules::Grow(growth, experience, more, maxLevel);
        EXPECT_EQ(grown.EXP, reached) << experience << " + " << more;
        EXPECT_EQ(grown.LV, level) << experience << " + " << more;
        EXPECT_EQ(grown.Cost, cost) << experience << " + " << more;
    }

    const std::vector<Models::GrowthPlayerGroup> player{{1, 0}, {2, 10}, {3, 5'000'000'000}};
    EXPECT_EQ(Rules::PlayerLevel(player, 9), 1);
    EXPECT_EQ(Rules::PlayerLevel(player, 10), 2);
    EXPECT_EQ(Rules::PlayerLevel(player, 6'000'000'000), 3);
}
