/*
 * Checks that weighted draws keep their shares, skip zero weights and answer -1 when there is
 * nothing to draw.
 */
#include "game/rules/draw.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(Draw, GivesEachEntryItsShareAndNoneToThoseWithoutWeight)
{
    engine::RandomSource random(1);
    std::vector<int> hits(5);
    for (int i = 0; i < 4000; ++i) ++hits[static_cast<std::size_t>(Rules::Draw(random, {0, 3, 0, 1, 0}))];
    EXPECT_EQ(hits[0] + hits[2] + hits[4], 0);
    // Three parts of four in 4000 draws make 3000; 120 is more than four standard deviations.
    EXPECT_NEAR(hits[1], 3000, 120);
    EXPECT_EQ(Rules::Draw(random, {0, 0}), -1);
    EXPECT_EQ(Rules::Draw(random, {}), -1);
    EXPECT_EQ(Rules::TotalWeight({2'000'000'000, 2'000'000'000}), 4'000'000'000);
}
