/*
 * Works out an upper limit for the damage of one rush. MostRushDamage tries each party member as
 * the leader, gathers in a Raise what the skills of the party and of the lent character add for
 * him, and keeps the strongest blow. Effects count as if all of them worked at once and all the
 * time, for the result has to be a limit and not a forecast. The best blow times blowsInARush is
 * the answer.
 */
#include "service/game/rush_limit.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/skill_effect_types.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/skill_tables.h"
#include "game/rules/character_stats.h"

namespace service {

namespace {

using CharacterRow = Models::CharacterCatalogue::CharacterMasterData;
using EffectType = SkillEffectFactory::EffectType;

// A rush is worth so many blows of the strongest. The best hands came to 46 with 9 taps a second, on any level and with
// any party; two thumbs may tap faster.
constexpr double blowsInARush = 70;

// What raises a blow: shares, and at last how many times as much it does.
struct Raise {
    // Shares of attack and of critical hits are added up, so 0.1 and 0.2 make 0.3. Damage starts
    // at 1 because its raises are multiplied: two of 20 percent make 1.44.
    double Attack = 0;
    double CriticalRate = 0.05;
    double CriticalDamage = 0.5;
    double Damage = 1;
};

void Add(Raise& raise, const Models::SkillEffectColumns& effect)
{
    // A place that is missing or isn't a number reads as 0, which raises nothing.
    const auto values = Split(effect.EffectValue, ",");
    const auto number = [&](std::size_t place) {
        int value = 0;
        return place < values.size() && TryParseNumber(values[place], value) ? value : 0;
    };
    // The kind stands at place and its size right behind it, in ten-thousandths: "2,1500" read
    // from place 0 adds 0.15 to Attack.
    const auto add = [&](std::size_t place) {
        constexpr int attack = 2, criticalRate = 24, criticalDamage = 26;  // as the game's ParamType counts them
        const int what = number(place);
        const double share = number(place + 1) / 10000.0;
        if (what == attack) raise.Attack += share;
        if (what == criticalRate) raise.CriticalRate += share;
        if (what == criticalDamage) raise.CriticalDamage += share;
    };
    switch (effect.EffectType) {
        case EffectType::State_Buff_Permanent:
            return add(0);
        // Here the kind stands one place later than in a permanent buff, and its size after it.
        case EffectType::State_Buff_Normal:
            return add(1);
        case EffectType::State_GoodStatus_RushDamageUp:
        case EffectType::State_GoodStatus_SimpleDamageUp:
            raise.Damage *= 1 + number(1) / 10000.0;
            return;
        // The size stands in the third place for these two. The raise for bosses counts in any
        // fight, as the limit has to hold against a boss too.
        case EffectType::State_GoodStatus_DamageUp:
        case EffectType::State_GoodStatus_BossDamageUp:
            raise.Damage *= 1 + number(2) / 10000.0;
            return;
        default:
            return;
    }
}

const CharacterRow* RowOf(const MasterTables& tables, const std::string& id)
{
    return tables.Get<Models::CharacterCatalogue>().GetCharacter(id);
}

// What one of them can do for whoever leads, himself or another.
void AddSkills(Raise& raise, const MasterTables& tables, const UserCharacter& owned, bool isLeader)
{
    const auto* row = RowOf(tables, owned.ID);
    if (!row) return;
    const std::pair<const std::string&, int> skills[] = {{row->SkillAction, owned.ActionLV},
                                                         {row->SkillPassive1, owned.Passive1LV()},
                                                         {row->SkillPassive2, owned.Passive2LV()},
                                                         {row->SkillPassive3, owned.Passive3LV()},
                                                         {row->SkillEffective1, owned.BossLV}};
    for (const auto& [group, level] : skills) {
        // A skill's row is found by its group with the level written behind it: group "x" at level
        // 3 is "x3". A level without a row adds nothing.
        const auto* skill = tables.Get<Models::SkillCatalogue>().GetMaster(group + std::to_string(level));
        if (!skill) continue;
        for (const auto& effect : skill->Effects) {
            // What a character does only for himself helps the blow only when he leads.
            if (isLeader || effect.TargetType != TargetType::Myself) Add(raise, effect);
        }
    }
}

// His friend may have taught her all that there is.
void AddLent(Raise& raise, const MasterTables& tables, const std::string& id)
{
    const auto* row = RowOf(tables, id);
    // Only this one skill of hers counts, at the last level listed for its group, since her real
    // level isn't known here.
    const auto levels = tables.Get<Models::SkillCatalogue>().GetMastersByGroupID(row ? row->SkillEffective1 : "");
    if (levels.empty()) return;
    for (const auto& effect : levels.back()->Effects) Add(raise, effect);
}

}

std::int64_t MostRushDamage(const MasterTables& tables, const std::vector<OwnedCharacter>& party,
                            const std::string& lentCharacterID)
{
    double most = 0;
    // An empty party, or one without any known character, comes to 0.
    for (const auto& leader : party) {
        const auto* row = RowOf(tables, leader->ID);
        if (!row) continue;
        Raise raise;
        // This compares pointers, so the leader is this very record and not just one with the same
        // ID.
        for (const auto& one : party) AddSkills(raise, tables, *one, one == leader);
        AddLent(raise, tables, lentCharacterID);
        const double attack = Rules::BaseATK(*leader, Rules::WorthOf(*row, tables)) + leader->BonusATK;
        const double blow = 2 * attack * (1 + raise.Attack);
        // The average gain over many blows, with a rate of at most 1. Without any raise it is 0.05
        // * 0.5 = 0.025, so an attack of 1000 gives blows of 2 * 1000 * 1.025 = 2050 and a limit
        // of about 143,500.
        const double critical = std::min(raise.CriticalRate, 1.0) * raise.CriticalDamage;
        most = std::max(most, blow * (1 + critical) * raise.Damage);
    }
    return static_cast<std::int64_t>(most * blowsInARush);
}

}
