/*
 * Turns the growth board tables into two models, one for panels and one for rewards, each with an
 * index built in GetModel that the const lookups then read. A panel holds just the ids of its
 * material condition and reward group. It resolves them through the loaded masters when asked, so
 * those calls depend on what is loaded at that moment.
 */
#include "game/data/models/growth_board.h"

#include "game/data/master_loader.h"
#include "game/data/master_tables.h"

namespace Orvane::Models {

std::shared_ptr<const CharacterGrowthBoard> CharacterGrowthBoard::GetModel(const MasterTables& tables)
{
    const auto& rows = tables.Get<CharacterGrowthBoardCatalogue>().CharacterGrowthBoards;
    const auto model = std::make_shared<CharacterGrowthBoard>();
    model->MasterName = "CGBCatalogue";
    std::vector<PanelDetailPtr> panels;
    for (const auto& row : rows) panels.push_back(std::make_shared<const PanelDetail>(row));
    model->PanelDetails = std::move(panels);
    // The keys are views, so they are taken from the panels that the model itself keeps alive, not
    // from the table rows.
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
    model->Rewards = tables.Get<CharacterGrowthBoardRewardCatalogue>().CharacterGrowthBoardRewards;
    for (const auto& reward : model->Rewards) model->_byGroup[reward.RewardGroupID].push_back(reward);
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
    // Shares ownership of the whole material model while pointing at one condition, so the
    // condition stays valid as long as the caller holds the result.
    return {conditions, conditions->GetCondition(ConditionMaterialsID)};
}

std::vector<GrowthBoardReward> PanelDetail::GetRewards() const
{
    const auto rewards = MasterLoader::GetMaster<CharacterGrowthBoardReward>("CGRCatalogue");
    // Rewards that aren't loaded look the same to the caller as an unknown group: an empty list.
    return rewards ? rewards->GetRewards(RewardGroupID) : std::vector<GrowthBoardReward>();
}

}
