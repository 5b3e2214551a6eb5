#include <algorithm>

#include "game/data/server/growth.h"
#include "game/data/tables/growth_board_tables.h"
#include "game/rules/limits.h"
#include "game/rules/skill_limits.h"
#include "service/game/game_function.h"
#include "service/game/growth.h"
#include "service/game/items.h"

// Steps on a character's growth board, all that are asked for or none.
namespace service {

namespace {

using Models::GrowthBoardRewardType;

void Raise(int& level, int steps, int highest) { level = std::max(level, std::min(level + steps, highest)); }

void Apply(const Growing& growing, const Models::GrowthBoardReward& reward)
{
    auto& character = growing.Character;
    character.PassiveLV.resize(3, 1);
    const auto raisePassive = [&](std::size_t place) {
        Raise(character.PassiveLV[place], reward.Value, Rules::MaxSkillLevel);
    };
    switch (reward.Type) {
        case GrowthBoardRewardType::Evolution:
            return Raise(character.Evolution, reward.Value, Rules::MaxEvolution);
        case GrowthBoardRewardType::HpUp:
            character.BonusHP += reward.Value;
            return;
        case GrowthBoardRewardType::AttackUp:
            character.BonusATK += reward.Value;
            return;
        case GrowthBoardRewardType::DefenseUp:
            character.BonusDEF += reward.Value;
            return;
        case GrowthBoardRewardType::ActionSkillUp:
            return Raise(character.ActionLV, reward.Value, Rules::MaxSkillLevel);
        case GrowthBoardRewardType::Passive1Up:
            return raisePassive(0);
        case GrowthBoardRewardType::Passive2Up:
            return raisePassive(1);
        case GrowthBoardRewardType::Passive3Up:
            return raisePassive(2);
        case GrowthBoardRewardType::BossSkillUp:
            return Raise(character.BossLV, reward.Value, Rules::MaxSpecialSkillLevel(growing.Rarity()));
        case GrowthBoardRewardType::PlayerCTDown:
            character.PlayerChangeCT = std::max(character.PlayerChangeCT - reward.Value, 0);
            return;
        case GrowthBoardRewardType::ActionSkillCTDown:
            character.ActionSkillCT = std::max(character.ActionSkillCT - reward.Value, 0);
            return;
        case GrowthBoardRewardType::None:
        case GrowthBoardRewardType::Voice:  // heard as soon as the panel is released
            return;
    }
}

void Release(Call& call, const Growing& growing, const std::string& id)
{
    auto& character = growing.Character;
    auto& released = character.ReleasedPanelIDs;
    const auto isReleased = [&](const std::string& panel) { return std::ranges::count(released, panel) > 0; };

    const auto* panel = call.Table<Models::CharacterGrowthBoardCatalogue>().CharacterGrowthBoards.Find(id);
    if (!panel || panel->CharacterID != character.ID) throw Refusal::NotUnderstood;
    if (isReleased(id) || character.LV < panel->ConditionLv) throw Refusal::NotPossible;
    if (!panel->PrePanelID.empty() && !isReleased(panel->PrePanelID)) throw Refusal::NotPossible;

    PayCoins(call, panel->ConditionCoin);
    PayOrbs(call, panel->ConditionOrb);
    const auto& conditions = call.Table<Models::CharacterGrowthBoardMaterial>();
    if (const auto* condition = conditions.GetCondition(panel->ConditionMaterialsID)) {
        for (const auto& need : condition->GetMaterials()) PayPanelMaterial(call, growing, need.ID, need.NeedCount);
    }

    using Rewards = Models::CharacterGrowthBoardRewardCatalogue;
    const auto& rewards = call.Table<Rewards>().CharacterGrowthBoardRewards;
    for (const auto& reward : rewards.All<&Rewards::MasterData::RewardGroupID>(panel->RewardGroupID)) {
        Apply(growing, reward);
    }
    released.push_back(id);
}

Server::ReleasePanelResponse ReleasePanel(Call& call, const Server::ReleasePanelRequest& asked)
{
    if (asked.ReleasePanelIDs.empty()) throw Refusal::NotUnderstood;
    const auto growing = Grow(call, asked.CharacterID);
    for (const auto& id : asked.ReleasePanelIDs) Release(call, growing, id);
    return WithParts<Server::ReleasePanelResponse>(call);
}

const GameFunction releasePanel("/api/ReleasePanel", ReleasePanel);

}

}
