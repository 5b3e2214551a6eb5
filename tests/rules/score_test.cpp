/*
 * Checks how the parts of a run's score are worked out, and that the difficulty rate applies to
 * their sum as a percentage.
 */
#include "game/rules/score.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(Score, CountsWhatTheRunHasBrought)
{
    const Models::ScoreData values{.BossHPRate = 50,
                                   .BossRushScore = 3000,
                                   .TeamMaxHPScore = 10000,
                                   .ClearTimeRate = 100,
                                   .DifficultyRate = {100, 200}};
    // Points and rushes give 70 + 2 * 3000; one of three HP gives a third of 10000, cut to 3333;
    // boss HP of 10000 at 50 percent would be 5000, which two members raise to 7500.
    const auto score = Rules::ScoreOf(
        {.Points = 70, .Rushes = 2, .HP = 1, .MaxHP = 3, .Members = 2, .BossHP = 10000, .TimeLeft = 22500}, values);
    EXPECT_EQ(score.AccumulatedScore, 6070);
    EXPECT_EQ(score.RemainingHPBonus, 3333);
    EXPECT_EQ(score.DefeatBossBonus, 7500);
    EXPECT_EQ(score.TimeBonus, 15000);
    EXPECT_EQ(Rules::WithDifficulty(70, 1, values), 70);
    EXPECT_EQ(Rules::WithDifficulty(score.Sum(), 2, values), 2 * (6070 + 3333 + 7500 + 15000));

    // A boss that no 32 bits can multiply, and a party without any HP.
    EXPECT_EQ(Rules::ScoreOf({.BossHP = 2'000'000'000}, values).Sum(), 1'000'000'000);
}
