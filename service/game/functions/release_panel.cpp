/*
 * Releases panels in the order in which they are asked for. For each, Release checks the
 * conditions, takes the price, applies the rewards to the character and notes the panel. A refusal
 * at one of them ends the whole request.
 */
#include <algorithm>

#include "game/data/server/growth.h"
#include "game/data/tables/growth_board_tables.h"
#include "game/rules/growth_reward.h"
#include "service/game/game_function.h"
#include "service/game/growth.h"
#include "service/game/items.h"

// Steps on a character's growth board, all that are asked for or none.
namespace service {

namespace {

void Release(Call& call, const Growing& growing, const std::string& id)
{
    auto& character = growing.Character;
    const auto* panel = call.Table<Models::CharacterGrowthBoardCatalogue>().CharacterGrowthBoards.Find(id);
    // The ID comes from the device, so a panel of another character is turned away too.
    if (!panel || panel->CharacterID != character.ID) throw Refusal::NotUnderstood;
    if (IsReleased(call, character, id) || character.LV < panel->ConditionLv) throw Refusal::NotPossible;
    // Panels released earlier in the same request count, so a panel and its successor can be asked
    // for together, but only in that order.
    if (!panel->PrePanelID.empty() && !IsReleased(call, character, panel->PrePanelID)) throw Refusal::NotPossible;

    PayCoins(call, panel->ConditionCoin);
    PayOrbs(call, panel->ConditionOrb);
    const auto& conditions = call.Table<Models::CharacterGrowthBoardMaterial>();
    // A panel without such a row costs no materials.
    if (const auto* condition = conditions.GetCondition(panel->ConditionMaterialsID)) {
        for (const auto& need : condition->GetMaterials()) PayPanelMaterial(call, growing, need.ID, need.NeedCount);
    }

    using Rewards = Models::CharacterGrowthBoardRewardCatalogue;
    const auto& rewards = call.Table<Rewards>().CharacterGrowthBoardRewards;
    // Several rows can share one group; all of them are applied.
    for (const auto& reward : rewards.All<&Rewards::MasterData::RewardGroupID>(panel->RewardGroupID)) {
        Rules::Apply(reward, growing.Rarity(), character);
    }
    // Noted before the next panel is looked at, which may need this one as its predecessor.
    character.ReleasedPanelIDs.push_back(id);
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
