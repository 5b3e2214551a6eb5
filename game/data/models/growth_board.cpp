#include "game/data/models/growth_board.h"

#include "game/data/master_loader.h"
#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/tables/growth_board_tables.h"

namespace Orvane::Models {

std::shared_ptr<const CharacterGrowthBoard> CharacterGrowthBoard::GetModel(const MasterTables& tables)
{
    const auto& rows = tables.Get<CharacterGrowthBoardCatalogue>().CharacterGrowthBoards;
    const auto model = std::make_shared<CharacterGrowthBoard>();
    model->MasterName = "CGBCatalogue";
    model->PanelDetails = ShareEach<PanelDetail>("CGBCatalogue", rows, [](const auto& row, PanelDetail& panel) {
        panel.CharacterID = row.CharacterID;
        panel.Position = row.Position;
        panel.PrePanelID = row.PrePanelID;
        panel.Label = row.Label;
        panel.PanelType = row.PanelType;
        panel.RewardGroupID = row.RewardGroupID;
        panel.ConditionOrb = row.ConditionOrb;
        panel.ConditionLv = row.ConditionLv;
        panel.ConditionCoin = row.ConditionCoin;
        panel.ConditionMaterialsID = row.ConditionMaterialsID;
    });
    for (const auto& panel : model->PanelDetails) model->_byCharacter[panel->CharacterID].push_back(panel);
    return model;
}

std::vector<PanelDetailPtr> CharacterGrowthBoard::GetCharacterPanel(std::string_view characterId) const
{
    const auto found = _byCharacter.find(characterId);
    return found == _byCharacter.end() ? std::vector<PanelDetailPtr>() : found->second;
}

std::shared_ptr<const CharacterGrowthBoardReward> CharacterGrowthBoardReward::GetModel(const MasterTables& tables)
{
    const auto model = std::make_shared<CharacterGrowthBoardReward>();
    model->MasterName = "CGRCatalogue";
    for (const auto& row : tables.Get<CharacterGrowthBoardRewardCatalogue>().CharacterGrowthBoardRewards) {
        model->Rewards.push_back({row.ID, row.RewardGroupID, row.Type, row.Value});
        model->_byGroup[row.RewardGroupID].push_back(model->Rewards.back());
    }
    return model;
}

std::vector<GrowthBoardReward> CharacterGrowthBoardReward::GetRewards(int rewardGroupID) const
{
    const auto found = _byGroup.find(rewardGroupID);
    return found == _byGroup.end() ? std::vector<GrowthBoardReward>() : found->second;
}

std::shared_ptr<const MaterialCondition> PanelDetail::GetMaterialCondition() const
{
    const auto conditions = MasterHelper::GetMaster<CharacterGrowthBoardMaterial>("CGMCatalogue");
    return {conditions, conditions->GetCondition(ConditionMaterialsID)};
}

std::vector<GrowthBoardReward> PanelDetail::GetRewards() const
{
    const auto rewards = MasterLoader::GetMaster<CharacterGrowthBoardReward>("CGRCatalogue");
    return rewards ? rewards->GetRewards(RewardGroupID) : std::vector<GrowthBoardReward>();
}

}
