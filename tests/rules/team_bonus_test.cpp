/*
 * Checks that a value earns the highest step of its quest whose DiffCP it reaches, and nothing
 * below the lowest step or for another quest.
 */
#include "game/rules/team_bonus.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(TeamBonus, IsThatOfTheHighestStepReached)
{
    Models::MultiBonusCatalogue steps;
    steps.MultiBonuses.push_back({.ID = "2", .QuestID = "QST1", .DiffCP = 200});
    steps.MultiBonuses.push_back({.ID = "1", .QuestID = "QST1", .DiffCP = 100});
    steps.MultiBonuses.Arrange();
    EXPECT_EQ(Rules::TeamBonus(steps, "QST1", 99), nullptr);
    // 199 reaches the step of 100 but not the next, which begins at exactly 200.
    EXPECT_EQ(Rules::TeamBonus(steps, "QST1", 199)->ID, "1");
    EXPECT_EQ(Rules::TeamBonus(steps, "QST1", 200)->ID, "2");
    EXPECT_EQ(Rules::TeamBonus(steps, "QST2", 200), nullptr);
}
