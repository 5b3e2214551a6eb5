#pragma once

#include "engine/core/columns.h"
#include "framework/records/record_object.h"
#include "game/data/master_types.h"
#include "game/data/tables/rows.h"

// The growth boards of the characters: networks of panels that the player releases one by one.
namespace Orvane::Models {

struct GrowthBoardReward {
    std::string ID;
    int RewardGroupID = 0;
    GrowthBoardRewardType Type = GrowthBoardRewardType::None;
    int Value = 0;
};
struct MaterialCondition;

// CGB: the panels of all boards.
struct PanelDetail {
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

    std::shared_ptr<const MaterialCondition> GetMaterialCondition() const;  // none if it needs no materials
    std::vector<GrowthBoardReward> GetRewards() const;
};
struct CharacterGrowthBoardCatalogue : Host::RecordObject {
    using MasterData = PanelDetail;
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
    std::map<std::string, int> GetMaterialDict() const;  // asked by nobody yet
};
struct CharacterGrowthBoardMaterial : Host::RecordObject {
    Rows<MaterialCondition, &MaterialCondition::ID> Conditions;

    const MaterialCondition* GetCondition(std::string_view ID) const { return Conditions.Find(ID); }
};

// CGR: what a released panel gives, in groups.
struct CharacterGrowthBoardRewardCatalogue : Host::RecordObject {
    using MasterData = GrowthBoardReward;
    Rows<MasterData, &MasterData::ID, &MasterData::RewardGroupID> CharacterGrowthBoardRewards;
};

}
