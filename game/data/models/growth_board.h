/*
 * Declares the panel and reward models of the growth boards. GetModel builds a model whole and
 * returns it as const, so the private indexes are filled once and only read after that.
 */
#pragma once

#include "game/data/models/master_object.h"
#include "game/data/models/model_list.h"
#include "game/data/tables/growth_board_tables.h"

namespace Orvane {
class MasterTables;
}

namespace Orvane::Models {

using PanelDetailPtr = std::shared_ptr<const PanelDetail>;

// CGB: the panels of all characters.
struct CharacterGrowthBoard : MasterObject {
    static std::shared_ptr<const CharacterGrowthBoard> GetModel(const MasterTables& tables);

    ModelList<PanelDetail> PanelDetails;

    std::vector<PanelDetailPtr> GetCharacterPanel(std::string_view characterId) const;
    // Null for an unknown id, where GetCharacterPanel gives an empty list.
    PanelDetailPtr GetPanel(std::string_view panelId) const { return PanelDetails.Find(panelId); }

private:
    // The keys view the CharacterID texts of the panels, which must therefore outlive them.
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
