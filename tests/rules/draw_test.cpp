#include "game/rules/draw.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(Draw, GivesEachEntryItsShareAndNoneToThoseWithoutWeight)
{
    const std::vector<int> weights{0, 3, 0, 1, 0};
    std::vector<int> hits(weights.size());
    for (std::int64_t point = 0; point < Rules::TotalWeight(weights); ++point) ++hits[Rules::IndexAt(weights, point)];

    EXPECT_EQ(hits, weights);
    EXPECT_EQ(Rules::IndexAt(weights, 4), -1);
    EXPECT_EQ(Rules::TotalWeight({2'000'000'000, 2'000'000'000}), 4'000'000'000);
}
