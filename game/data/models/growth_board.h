#pragma once

#include "game/data/master_types.h"
#include "game/data/models/master_object.h"
#include "game/data/models/model_list.h"

namespace Orvane {
class MasterTables;
}

namespace Orvane::Models {

struct MaterialCondition;

struct GrowthBoardReward {
    std::string ID;
    int RewardGroupID = 0;
    GrowthBoardRewardType Type = GrowthBoardRewardType::None;
    int Value = 0;
};

// A panel of a character's growth board.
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
    std::string ConditionMaterialsID;

    std::shared_ptr<const MaterialCondition> GetMaterialCondition() const;  // none if it needs no materials
    std::vector<GrowthBoardReward> GetRewards() const;
};

using PanelDetailPtr = std::shared_ptr<const PanelDetail>;

// CGB: the panels of all characters.
struct CharacterGrowthBoard : MasterObject {
    static std::shared_ptr<const CharacterGrowthBoard> GetModel(const MasterTables& tables);

    ModelList<PanelDetail> PanelDetails;

    std::vector<PanelDetailPtr> GetCharacterPanel(std::string_view characterId) const;
    PanelDetailPtr GetPanel(std::string_view panelId) const { return PanelDetails.Find(panelId); }

private:
    std::unordered_map<std::string_view, std::vector<PanelDetailPtr>> _byCharacter;
};

// CGR: what released panels give.
struct CharacterGrowthBoardReward : MasterObject {
    static std::shared_ptr<const CharacterGrowthBoardReward> GetModel(const MasterTables& tables);

    std::vector<GrowthBoardReward> Rewards;

    std::vector<GrowthBoardReward> GetRewards(int rewardGroupID) const;

private:
    std::unordered_map<int, std::vector<GrowthBoardReward>> _byGroup;
};

}
