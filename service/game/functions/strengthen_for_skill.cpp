/*
 * Raises one skill of a character by one level. SkillOf turns the requested type into a Skill that
 * refers straight to the stored level, so the checks, the payment and the change are the same code
 * for all types. Limits and evolution are checked before PayStep, and the level is written after
 * it.
 */
#include "game/data/server/growth.h"
#include "game/data/tables/skill_tables.h"
#include "game/rules/limits.h"
#include "game/rules/skill_limits.h"
#include "service/game/game_function.h"
#include "service/game/growth.h"

namespace service {

namespace {

using Server::StrengthenSkillType;

// One skill of a character: its level, its group of rows, the highest level, and the evolution with which he learns it.
struct Skill {
    // Refers into the character, so PassiveLV must not be resized while a Skill is in use.
    int& Level;
    const std::string& Group;
    int Highest = Rules::MaxSkillLevel;
    int LearnedWith = 0;
};

Skill SkillOf(const Growing& growing, StrengthenSkillType type)
{
    auto& character = growing.Character;
    const auto& row = growing.Row;
    // Done before any reference is taken. Missing passive levels are filled in as 1, and those
    // already there keep their value.
    character.PassiveLV.resize(3, 1);
    switch (type) {
        case StrengthenSkillType::Action:
            return {character.ActionLV, row.SkillAction};
        case StrengthenSkillType::Passive1:
            return {character.PassiveLV[0], row.SkillPassive1};
        case StrengthenSkillType::Passive2:
            return {character.PassiveLV[1], row.SkillPassive2, Rules::MaxSkillLevel, 1};
        case StrengthenSkillType::Passive3:
            return {character.PassiveLV[2], row.SkillPassive3, Rules::MaxSkillLevel, 2};
        case StrengthenSkillType::Special:
            return {character.BossLV, row.SkillEffective1, Rules::MaxSpecialSkillLevel(growing.Rarity())};
    }
    // Reached when the number sent by the device is none of the types.
    throw Refusal::NotUnderstood;
}

Server::StrengthenForSkillResponse StrengthenForSkill(Call& call, const Server::StrengthenForSkillRequest& asked)
{
    const auto growing = Grow(call, asked.CharacterID);
    const auto skill = SkillOf(growing, asked.StrengthenSkillType);
    if (skill.Level >= skill.Highest) throw Refusal::HighestSkillLevel;
    const int next = skill.Level + 1;
    // Up to MaxSkillLevelBeforeEvolution, the evolution that teaches the skill is enough, such as
    // 1 for Passive2; each level above it takes the highest evolution.
    const int needed = next > Rules::MaxSkillLevelBeforeEvolution ? Rules::MaxEvolution : skill.LearnedWith;
    if (growing.Character.Evolution < needed) throw Refusal::NotPossible;

    const auto levels = call.Table<Models::SkillCatalogue>().GetMastersByGroupID(skill.Group);
    if (next > static_cast<int>(levels.size())) throw Refusal::HighestSkillLevel;
    // The rows are taken by position, counted from 0: going from level 3 to 4 pays for levels[3].
    PayStep(call, levels[static_cast<std::size_t>(next) - 1]->GrowthItem);
    skill.Level = next;
    return WithParts<Server::StrengthenForSkillResponse>(call);
}

const GameFunction strengthenForSkill("/api/StrengthenForSkill", StrengthenForSkill);

}

}
