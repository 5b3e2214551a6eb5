#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/data/models/item_catalogue.h"
#include "game/data/skill_types.h"

namespace Orvane::Models {

// What one step of a skill costs.
struct GrowthItemGroupData {
    struct MaterialParameter {
        MaterialItemPtr Material;
        int MaterialValue = 0;
        const std::string& MaterialID() const { return Material->ID; }
    };
    std::vector<MaterialParameter> Parameters;
    int Cost = 0;
};

// One level of a skill, as everything in play knows it. The trigger at a place belongs to the effect at the same place.
struct SkillData {
    struct TriggerParameter {
        SkillEffectFactory::TriggerType TriggerType = {};
        std::vector<std::string> TriggerValue;
        int SuccessRate = 0;  // in ten-thousandths
    };
    struct EffectParameter {
        Orvane::TargetType TargetType = {};
        SkillEffectFactory::EffectType EffectType = {};
        std::vector<std::string> EffectValues;
    };

    std::string CharacterID;  // empty for the skills of enemies
    std::string SkillID;
    Orvane::SkillType SkillType = {};
    int LV = 0;
    int CoolTime = 0;
    std::vector<TriggerParameter> Trigger;
    std::vector<EffectParameter> SkillEffects;
    std::string Name;
    std::string Description;
    std::shared_ptr<const GrowthItemGroupData> GrowthItemGroup;  // what this level costs; none if it can't be bought
    int CP = 0;
    std::string IconName;  // may be empty

    std::string SkillIDWithoutLevel() const { return SkillID.substr(0, SkillID.empty() ? 0 : SkillID.size() - 1); }
};

using SkillDataPtr = std::shared_ptr<const SkillData>;

// The levels of a skill from the first on.
struct SkillsData {
    std::vector<SkillDataPtr> Skills;
};

// SKL: one level of a character's skill, to be found by its id.
struct Skill : MasterObject, SkillData {
    static ModelList<Skill> GetModels(const MasterTables& tables, const ItemCatalogue& items);
};

}
