#pragma once

#include "engine/core/columns.h"
#include "framework/app/record_object.h"
#include "game/data/tables/rows.h"

// The growth boards of the characters: networks of panels that the player releases one by one.
namespace Orvane::Models {

ENUM(PanelType, Start, HpUp_S, AttackUp_S, DefenseUp_S, HpUp_M, AttackUp_M, DefenseUp_M, HpUp_L, AttackUp_L,
     DefenseUp_L, PlayerCTDown, ActionSkillCTDown, ActionSkillUp, PassiveSkillUp, BossSkillUp, Evolution, Voice)

ENUM(GrowthBoardRewardType, None, Evolution, HpUp, AttackUp, DefenseUp, ActionSkillUp, Passive1Up, Passive2Up,
     Passive3Up, PlayerCTDown, ActionSkillCTDown, BossSkillUp, Voice)

// CGB: the panels.
struct CharacterGrowthBoardCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string CharacterID;
        int Position = 0;
        std::string PrePanelID;  // to be released before; empty for a board's first panel
        std::string Label;
        Models::PanelType PanelType = Models::PanelType::Start;
        int RewardGroupID = 0;
        int ConditionOrb = 0;
        int ConditionLv = 0;
        int ConditionCoin = 0;
        std::string ConditionMaterialsID;  // may be empty
    };
    Rows<MasterData, &MasterData::ID, &MasterData::CharacterID> CharacterGrowthBoards;
};

struct GrowthConditionMaterial {
    std::string ID;
    int NeedCount = 0;
};

// CGM: the materials that panels need.
struct MaterialCondition {
    struct Material {
        std::string MaterialId;  // empty: none
        int Value = 0;
    };
    std::string ID;
    Columns<Material, 10, ByNumber> Materials;  // MaterialId1, Value1 to 10

    std::vector<GrowthConditionMaterial> GetMaterials() const;
    std::map<std::string, int> GetMaterialDict() const;
};
struct CharacterGrowthBoardMaterial : Host::RecordObject {
    Rows<MaterialCondition, &MaterialCondition::ID> Conditions;

    const MaterialCondition* GetCondition(std::string_view ID) const { return Conditions.Find(ID); }
};

// CGR: what a released panel gives, in groups.
struct CharacterGrowthBoardRewardCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        int RewardGroupID = 0;
        GrowthBoardRewardType Type = GrowthBoardRewardType::None;
        int Value = 0;
    };
    Rows<MasterData, &MasterData::ID, &MasterData::RewardGroupID> CharacterGrowthBoardRewards;
};

}
