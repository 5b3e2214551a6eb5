#pragma once

#include "engine/core/columns.h"
#include "framework/records/record_object.h"
#include "game/data/skill_types.h"
#include "game/data/tables/rows.h"

namespace Orvane::Models {

// One trigger and one effect of a skill. Either may be missing: its type is then none.
struct SkillEffectColumns {
    SkillEffectFactory::TriggerType TriggerType = {};
    std::string TriggerValue;  // values with commas between
    int TriggerRate = 0;       // in ten-thousandths
    Orvane::TargetType TargetType = {};
    SkillEffectFactory::EffectType EffectType = {};
    std::string EffectValue;  // values with commas between
};

// SKL: the skills of the characters. A row is one level: its ID is that of the skill's group and the level's digit.
struct SkillCatalogue : Host::RecordObject {
    struct SkillMasterData {
        std::string ID;
        std::string CharacterID;
        Orvane::SkillType SkillType = {};
        int LV = 0;
        std::string Name;
        std::string Description;
        std::string GrowthItem;  // GIG: what this level costs
        int CP = 0;              // what it adds to its character's combat power
        int CoolTime = 0;
        std::string Icon;                                  // or "None"
        Columns<SkillEffectColumns, 3, ByLetter> Effects;  // TriggerTypeA to EffectValueC
    };
    Rows<SkillMasterData, &SkillMasterData::ID> Skills;

    const SkillMasterData* GetMaster(std::string_view ID) const { return Skills.Find(ID); }

    // All levels of a skill, in the table's order; an empty id names none.
    std::vector<const SkillMasterData*> GetMastersByGroupID(std::string_view groupID) const;
};

}
