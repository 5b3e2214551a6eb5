/*
 * Gives out the rewards of a season pass and sells tiers for orbs. Rewards lie on tiers in several
 * tracks; once the tiers are done, a further reward repeats itself for more points. RewardsToTake
 * and RepeatsToTake say what is open, and GiveRewards and GiveRepeats give it and note it in
 * pass.State, so that it isn't given twice. The callers check first that something is open.
 */
#include <algorithm>

#include "game/data/server/shop.h"
#include "game/rules/limits.h"
#include "service/game/game_function.h"
#include "service/game/items.h"
#include "service/game/passes.h"

namespace service {

namespace {

// Boosted ones are more for who has bought the boost.
void GiveRewards(Call& call, const RunningPass& pass, int tier)
{
    const auto& tiers = call.Table<Models::SeasonPassDetailCatalogue>().GetSeasonPassDetailsBySeasonPassId(pass.Row.ID);
    for (const auto& [at, track] : Rules::RewardsToTake(pass.State, tier)) {
        // Tiers count from 1, the table from 0: tier 1 is tiers[0].
        const auto& reward = tiers[static_cast<std::size_t>(at - 1)].Rewards[static_cast<std::size_t>(track)];
        // The rate is held at 1 or more, so a row without one doesn't swallow the reward. A
        // boosted 50 at rate 2 gives 100.
        const int times = reward.Boostable && pass.State.Boostable ? std::max(pass.Row.BoostRate, 1) : 1;
        Give(call, MakeItem(reward.ItemType, reward.ItemID, reward.ItemCount * times));
    }
    // Tracks are numbered like the ranks from 0, so a highest rank of 1 marks two tracks. Those
    // above the player's rank stay unmarked.
    const int tracks = static_cast<int>(Rules::HighestRank(pass.State.Rank)) + 1;
    for (int track = 0; track < tracks; ++track) {
        auto& received = pass.State.ReceivedTierPosition[static_cast<std::size_t>(track)];
        // Never goes back: claiming tier 3 after tier 5 leaves 5. It is noted after the loop
        // above, which works from the same state.
        received = std::max(received, tier);
    }
}

void GiveRepeats(Call& call, const RunningPass& pass)
{
    const int times = Rules::RepeatsToTake(pass.Tiers, pass.State);
    Give(call, MakeItem(pass.Row.ItemType, pass.Row.ItemID, pass.Row.ItemCount * times));
    // Only the points of the repeats given are used up: three at 100 points add 300, and what is
    // left over counts towards the next.
    pass.State.RepeatPassPoint += times * pass.Tiers.RepeatPoint;
}

bool HasTiersToTake(const RunningPass& pass, int tier) { return !Rules::RewardsToTake(pass.State, tier).empty(); }

Server::ReceivePassRewardResponse ReceivePassReward(Call& call, const Server::ReceivePassRewardRequest& asked)
{
    const auto pass = FindPass(call, asked.PassID);
    const int reached = pass.State.CurrentTierPosition;
    // Claims what is open up to this position in one go, not that tier alone.
    if (asked.Position <= reached) {
        if (!HasTiersToTake(pass, asked.Position)) throw Refusal::NotPossible;
        GiveRewards(call, pass, asked.Position);
    } else {  // one beyond the last stands for the reward that repeats itself
        // With tier 30 reached, 31 asks for the repeating reward and 32 is refused.
        if (asked.Position != reached + 1 || Rules::RepeatsToTake(pass.Tiers, pass.State) == 0) {
            throw Refusal::NotPossible;
        }
        // Here the tiers still open are given along with the repeats, so that they aren't left
        // behind.
        if (pass.Row.PassType == Models::SeasonPassType::Normal) GiveRewards(call, pass, reached);
        GiveRepeats(call, pass);
    }
    return WithParts<Server::ReceivePassRewardResponse>(call);
}

Server::ReceivePassRewardAllResponse ReceivePassRewardAll(Call& call, const Server::ReceivePassRewardAllRequest& asked)
{
    const auto pass = FindPass(call, asked.PassID);
    const int reached = pass.State.CurrentTierPosition;
    // One of the two is enough; the other then gives nothing.
    if (!HasTiersToTake(pass, reached) && Rules::RepeatsToTake(pass.Tiers, pass.State) == 0) {
        throw Refusal::NotPossible;
    }
    GiveRewards(call, pass, reached);
    GiveRepeats(call, pass);
    return WithParts<Server::ReceivePassRewardAllResponse>(call);
}

Server::SkipPassTierResponse SkipPassTier(Call& call, const Server::SkipPassTierRequest& asked)
{
    const auto pass = FindPass(call, asked.PassID);
    const int reached = pass.State.CurrentTierPosition;
    if (!pass.Row.Skipable) throw Refusal::NotPossible;
    // There are as many tiers as entries in Points. Both checks come before the payment, so a
    // refused skip costs nothing.
    if (reached >= static_cast<int>(pass.Tiers.Points.size())) throw Refusal::HighestTier;
    PayOrbs(call, Rules::TierSkipCost);
    // Raises the points to just what the next tier needs. Its rewards must still be claimed.
    SetPoints(pass, Rules::PointsToTier(pass.Tiers, reached + 1));
    return WithParts<Server::SkipPassTierResponse>(call);
}

const GameFunction receivePassReward("/api/ReceivePassReward", ReceivePassReward);
const GameFunction receivePassRewardAll("/api/ReceivePassRewardAll", ReceivePassRewardAll);
const GameFunction skipPassTier("/api/SkipPassTier", SkipPassTier);

}

}
