/*
 * Works out a character's base values, combat power and missing experience. WorthOf gathers what
 * the tables say into a CharacterWorth; the other functions need only that and the player's own
 * record, and don't go back to the tables.
 */
#include "game/rules/character_stats.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "game/data/master_tables.h"
#include "game/data/tables/skill_tables.h"
#include "game/data/user/user_character.h"

namespace Orvane::Rules {

namespace {

const Models::GrowthData& GrowthOf(const UserCharacter& owned, const CharacterWorth& master)
{
    // Static, because a reference to it is returned and has to outlive the call.
    static const Models::GrowthData none;
    if (master.Growth.empty()) return none;
    // With 80 rows, level 0 reads the first and level 95 the last. The test for an empty table
    // must come before, since clamp needs an upper bound no less than 1.
    return master.Growth[std::clamp(owned.LV, 1, static_cast<int>(master.Growth.size())) - 1];
}

int OnLevel(const std::vector<int>& levels, int level)
{
    // Not clamped as growth is: with ten entries, the levels 0 and 11 both add nothing.
    return level < 1 || level > static_cast<int>(levels.size()) ? 0 : levels[level - 1];
}

}

CharacterWorth WorthOf(const Models::CharacterCatalogue::CharacterMasterData& row, const MasterTables& tables)
{
    const auto levelsOf = [&](const std::string& skill) {
        std::vector<int> levels;
        // OnLevel reads entry level - 1, so the rows have to come in order from level 1, without
        // gaps.
        for (const auto* level : tables.Get<Models::SkillCatalogue>().GetMastersByGroupID(skill)) {
            levels.push_back(level->CP);
        }
        return levels;
    };
    return {row.ATKLR,
            row.DEF,
            row.HP,
            tables.Get<Models::GrowthCatalogue>().GetLevels(row.GrowthGroupID),
            levelsOf(row.SkillAction),
            {levelsOf(row.SkillPassive1), levelsOf(row.SkillPassive2), levelsOf(row.SkillPassive3)}};
}

int BaseHP(const UserCharacter& owned, const CharacterWorth& master) { return master.HP + GrowthOf(owned, master).HP; }

int BaseATK(const UserCharacter& owned, const CharacterWorth& master)
{
    return master.ATKLR + GrowthOf(owned, master).ATK;
}

int BaseDEF(const UserCharacter& owned, const CharacterWorth& master)
{
    return master.DEF + GrowthOf(owned, master).DEF;
}

int CombatPower(const UserCharacter& owned, const CharacterWorth& master)
{
    // An attack of 1000, a defence of 500 and 3000 HP make 1800 + 400 + 3000 = 5200 before skills.
    // The sum is converted once, at the end, so that fractions aren't lost part by part.
    float power = static_cast<float>(BaseATK(owned, master) + owned.BonusATK) * 1.8f;
    power += static_cast<float>(BaseDEF(owned, master) + owned.BonusDEF) * 0.8f;
    power += static_cast<float>(BaseHP(owned, master) + owned.BonusHP);
    power += static_cast<float>(OnLevel(master.ActionCP, owned.ActionLV));
    // The cap of 2 keeps the index within the three passive lists.
    for (int i = 0; i <= std::min(owned.Evolution, 2); ++i) {  // each evolution opens one more
        power += static_cast<float>(OnLevel(master.PassiveCP[i], owned.PassiveLevel(i)));
    }
    return ToInt32(power);
}

int NeededExperience(const UserCharacter& owned, const CharacterWorth& master, int level)
{
    const auto found = std::ranges::find(master.Growth, level, &Models::GrowthData::LV);
    // Negative if the character is already past that level: a row of 900 against 1200 owned gives
    // -300.
    return found == master.Growth.end() ? 0 : found->EXP - owned.EXP;
}

}
