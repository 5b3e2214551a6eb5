/*
 * Changes a character in place by one reward of a growth board. Levels go through Raise, which
 * caps them, bonuses simply add up, and the two CT reductions stop at 0. Nothing records that a
 * reward was given, so applying it twice counts twice.
 */
#include "game/rules/growth_reward.h"

#include <algorithm>

#include "game/rules/limits.h"
#include "game/rules/skill_limits.h"

namespace Orvane::Rules {

namespace {

// The outer max keeps a level that is already above the cap: 8 with a cap of 7 stays 8 instead of
// dropping.
void Raise(int& level, int steps, int highest) { level = std::max(level, std::min(level + steps, highest)); }

}

void Apply(const Models::GrowthBoardReward& reward, Rarity rarity, UserCharacter& character)
{
    using Type = Models::GrowthBoardRewardType;
    // A shorter list is filled up with level 1, so that places 0 to 2 exist before raisePassive
    // indexes them.
    character.PassiveLV.resize(3, 1);
    const auto raisePassive = [&](std::size_t place) {
        Raise(character.PassiveLV[place], reward.Value, MaxSkillLevel);
    };
    switch (reward.Type) {
        case Type::Evolution:
            return Raise(character.Evolution, reward.Value, MaxEvolution);
        case Type::HpUp:
            character.BonusHP += reward.Value;
            return;
        case Type::AttackUp:
            character.BonusATK += reward.Value;
            return;
        case Type::DefenseUp:
            character.BonusDEF += reward.Value;
            return;
        case Type::ActionSkillUp:
            return Raise(character.ActionLV, reward.Value, MaxSkillLevel);
        case Type::Passive1Up:
            return raisePassive(0);
        case Type::Passive2Up:
            return raisePassive(1);
        case Type::Passive3Up:
            return raisePassive(2);
        case Type::BossSkillUp:
            // The cap depends on the rarity here: one with the value 3 allows level 7.
            return Raise(character.BossLV, reward.Value, MaxSpecialSkillLevel(rarity));
        case Type::PlayerCTDown:
            character.PlayerChangeCT = std::max(character.PlayerChangeCT - reward.Value, 0);
            return;
        case Type::ActionSkillCTDown:
            character.ActionSkillCT = std::max(character.ActionSkillCT - reward.Value, 0);
            return;
        case Type::None:
        case Type::Voice:  // heard as soon as the panel is released
            return;
    }
}

}
