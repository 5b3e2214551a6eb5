/*
 * Checks that combat power adds up weighted ATK and DEF, plain HP and the worth of the opened
 * skills at their levels, and follows level, bonuses and evolution.
 */
#include "game/rules/character_stats.h"

#include <gtest/gtest.h>

#include "game/data/user/user_character.h"

using namespace Orvane;

TEST(CharacterStats, CountEverythingThatGrowsIntoTheCombatPower)
{
    const Rules::CharacterWorth worth{.ATKLR = 100,
                                      .DEF = 50,
                                      .HP = 1000,
                                      .Growth = {{.LV = 1}, {.LV = 2, .EXP = 90, .HP = 100, .ATK = 10, .DEF = 5}},
                                      .ActionCP = {7, 9},
                                      .PassiveCP = {{{1, 3}, {10, 30}, {100, 300}}}};
    UserCharacter hero;
    hero.LV = 1;
    hero.ActionLV = 1;
    hero.PassiveLV = {1, 2, 1};
    // ATK counts 1.8 times and DEF 0.8 times: 100 gives 180, 50 gives 40.
    EXPECT_EQ(Rules::CombatPower(hero, worth), 180 + 40 + 1000 + 7 + 1);
    EXPECT_EQ(Rules::NeededExperience(hero, worth, 2), 90);
    hero.LV = 2;
    EXPECT_EQ(Rules::CombatPower(hero, worth), 198 + 44 + 1100 + 7 + 1);
    hero.BonusATK = 20;
    hero.BonusDEF = 10;
    hero.BonusHP = 30;
    hero.ActionLV = 2;
    // Evolution opens the passives in order: 1, then 30 more for the second on its level 2, then
    // 100; a third evolution adds nothing.
    for (const auto& [evolution, passive] : {std::pair(0, 1), {1, 31}, {2, 131}, {3, 131}}) {
        hero.Evolution = evolution;
        EXPECT_EQ(Rules::CombatPower(hero, worth), 234 + 52 + 1130 + 9 + passive) << evolution;
    }
}
