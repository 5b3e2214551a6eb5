/*
 * Applies one reward at a time to a character and checks that the expected field changes and
 * nothing else. Each case picks its field through a function returning a reference, which serves
 * to set the starting value and, in a copy, the expected one. Comparing both characters as JSON
 * also reveals a change to another field that the JSON holds.
 */
#include "game/rules/growth_reward.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "game/rules/limits.h"
#include "game/rules/skill_limits.h"

using namespace Orvane;

TEST(GrowthReward, RaisesWhatItNamesAndNothingElse)
{
    using Type = Models::GrowthBoardRewardType;
    using Value = int& (*)(UserCharacter&);
    constexpr int rests = 3000;  // of both cool times
    // Levels and evolution rise no further than their maximum, while cool times sink and stop at
    // zero: 3000 less 1000 leaves 2000, but less 4000 leaves 0 instead of -1000.
    const struct {
        Type type;
        Value value;
        int before, gain, after;
    } cases[] = {
        {Type::HpUp, [](UserCharacter& one) -> int& { return one.BonusHP; }, 5, 40, 45},
        {Type::AttackUp, [](UserCharacter& one) -> int& { return one.BonusATK; }, 5, 40, 45},
        {Type::DefenseUp, [](UserCharacter& one) -> int& { return one.BonusDEF; }, 5, 40, 45},
        {Type::ActionSkillUp, [](UserCharacter& one) -> int& { return one.ActionLV; }, 1, 2, 3},
        {Type::ActionSkillUp, [](UserCharacter& one) -> int& { return one.ActionLV; }, 6, 2, Rules::MaxSkillLevel},
        {Type::Passive1Up, [](UserCharacter& one) -> int& { return one.PassiveLV[0]; }, 1, 2, 3},
        {Type::Passive2Up, [](UserCharacter& one) -> int& { return one.PassiveLV[1]; }, 1, 2, 3},
        {Type::Passive3Up, [](UserCharacter& one) -> int& { return one.PassiveLV[2]; }, 6, 2, Rules::MaxSkillLevel},
        {Type::BossSkillUp, [](UserCharacter& one) -> int& { return one.BossLV; }, 1, 1, 2},
        {Type::BossSkillUp, [](UserCharacter& one) -> int& { return one.BossLV; }, 1, 99,
         Rules::MaxSpecialSkillLevel(Rarity::SR)},
        {Type::Evolution, [](UserCharacter& one) -> int& { return one.Evolution; }, 0, 1, 1},
        {Type::Evolution, [](UserCharacter& one) -> int& { return one.Evolution; }, 1, 9, Rules::MaxEvolution},
        {Type::PlayerCTDown, [](UserCharacter& one) -> int& { return one.PlayerChangeCT; }, rests, 1000, 2000},
        {Type::PlayerCTDown, [](UserCharacter& one) -> int& { return one.PlayerChangeCT; }, rests, 4000, 0},
        {Type::ActionSkillCTDown, [](UserCharacter& one) -> int& { return one.ActionSkillCT; }, rests, 1000, 2000},
        {Type::ActionSkillCTDown, [](UserCharacter& one) -> int& { return one.ActionSkillCT; }, rests, 4000, 0},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.type) + " by " + std::to_string(one.gain));
        UserCharacter hero;
        one.value(hero) = one.before;
        // The copy must be made after the starting value is set and before Apply, so that the two
        // differ by the reward alone.
        auto expected = hero;
        one.value(expected) = one.after;
        // The rarity matters to the boss skill, whose highest level depends on it.
        Rules::Apply({.Type = one.type, .Value = one.gain}, Rarity::SR, hero);
        EXPECT_EQ(ToJson(hero), ToJson(expected));
    }
}
