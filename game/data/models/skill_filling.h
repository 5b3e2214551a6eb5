/*
 * Copies the shared columns of a skill row into SkillData. CharacterID and GrowthItemGroup are
 * left to the caller.
 */
#pragma once

#include "game/data/models/building.h"
#include "game/data/models/skill.h"

namespace Orvane::Models {

// What the skills of characters and those of enemies have in common.
template<class Row> void FillSkill(const Row& row, SkillData& skill)
{
    skill.SkillID = row.ID;
    skill.SkillType = row.SkillType;
    skill.LV = row.LV;
    skill.CoolTime = row.CoolTime;
    for (const auto& group : row.Effects) {
        // Triggers and effects are tested separately. Their places in the two lists match as long
        // as a group sets both types or neither.
        if (static_cast<int>(group.TriggerType) > 0) {
            skill.Trigger.push_back({group.TriggerType, Split(group.TriggerValue, ","), group.TriggerRate});
        }
        if (static_cast<int>(group.TargetType) > 0) {
            skill.SkillEffects.push_back({group.TargetType, group.EffectType, Split(group.EffectValue, ",")});
        }
    }
    skill.Name = row.Name;
    skill.Description = row.Description;
    skill.CP = row.CP;
    // Without the test, a missing icon would become ".png" instead of an empty name.
    if (!IsNone(row.Icon)) skill.IconName = row.Icon + ".png";
}

}
