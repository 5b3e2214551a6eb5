/*
 * Checks that a token returns every 120 seconds up to 200, and that settling moves the stored
 * tokens and their starting time together.
 */
#include "game/rules/stamina.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(Stamina, GrowsOneByOneUpToTheMaximum)
{
    const DateTime since(2024, 5, 1, 12, 0, 0);
    // With 10 stored, 250 seconds bring 2 tokens and 10 seconds towards the third, so 110 remain;
    // all 190 need 22800 - 250 = 22550. Once all are back, the time to all goes below zero.
    const struct {
        int stored, seconds, recovered, toNext, toAll;
    } cases[] = {
        {10, 250, 2, 110, 22550},   {10, 30, 0, 90, 22770},   {199, 1000, 1, 80, -880},
        {200, 1000, 0, 0, -1000},   {205, 1000, 0, 0, -1600},  // a gift passes the maximum
        {10, -3600, 0, 120, 22800},                            // the device's clock lies behind the server's
    };
    for (const auto& c : cases) {
        const auto now = since.AddSeconds(c.seconds);
        EXPECT_EQ(Rules::RecoveredTokens(c.stored, since, now), c.recovered) << c.stored;
        EXPECT_EQ(Rules::SecondsToNextToken(c.stored, since, now), c.toNext) << c.stored;
        EXPECT_EQ(Rules::SecondsToAllTokens(c.stored, since, now), c.toAll) << c.stored;
    }
}

TEST(Stamina, SettlingLosesNothingOfTheNextToken)
{
    const DateTime start(2024, 5, 1, 12, 0, 0);
    int stored = 10;
    auto since = start;
    Rules::SettleTokens(stored, since, start.AddSeconds(250));
    EXPECT_EQ(stored, 12);
    // Two tokens use up 240 seconds, so the 10 left over still count towards the next one.
    EXPECT_EQ(since, start.AddSeconds(240));

    const auto late = start.AddDays(2);
    Rules::SettleTokens(stored, since, late);
    EXPECT_EQ(stored, Rules::MaxToken);
    EXPECT_EQ(since, late);
}
