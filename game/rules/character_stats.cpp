#include "game/rules/character_stats.h"

#include <algorithm>

#include "engine/core/numbers.h"

namespace Orvane::Rules {

namespace {

const Models::GrowthData& GrowthOf(const UserCharacter& owned, const Models::Character& master)
{
    static const Models::GrowthData none;
    if (master.Growth.empty()) return none;
    return master.Growth[std::clamp(owned.LV, 1, static_cast<int>(master.Growth.size())) - 1];
}

}

int BaseHP(const UserCharacter& owned, const Models::Character& master)
{
    return master.HP + GrowthOf(owned, master).HP;
}

int BaseATK(const UserCharacter& owned, const Models::Character& master)
{
    return master.ATKLR + GrowthOf(owned, master).ATK;
}

int BaseDEF(const UserCharacter& owned, const Models::Character& master)
{
    return master.DEF + GrowthOf(owned, master).DEF;
}

int CombatPower(const UserCharacter& owned, const Models::Character& master)
{
    float power = static_cast<float>(BaseATK(owned, master) + owned.BonusATK) * 1.8f;
    power += static_cast<float>(BaseDEF(owned, master) + owned.BonusDEF) * 0.8f;
    power += static_cast<float>(BaseHP(owned, master) + owned.BonusHP);

    const auto add = [&](const Models::SkillDataPtr& skill) {
        if (skill) power += static_cast<float>(skill->CP);
    };
    add(SkillOnLevel(master.SkillActionData, owned.ActionLV));
    for (int i = 0; i <= std::min(owned.Evolution, 2); ++i) {  // each evolution opens one more
        if (!master.SkillPassive[i].empty()) {
            add(SkillOnLevel(master.SkillPassiveData[i].Skills, owned.PassiveLevel(i)));
        }
    }
    return ToInt32(power);
}

int NeededExperience(const UserCharacter& owned, const Models::Character& master, int level)
{
    const auto found = std::ranges::find(master.Growth, level, &Models::GrowthData::LV);
    return found == master.Growth.end() ? 0 : found->EXP - owned.EXP;
}

Models::SkillDataPtr SkillOnLevel(const std::vector<Models::SkillDataPtr>& levels, int level)
{
    return level < 1 || level > static_cast<int>(levels.size()) ? nullptr : levels[level - 1];
}

}
