/*
 * Works out a player's place in a pass from cumulative tier points, and which rewards are waiting.
 * TiersOf loads the tables into a PassTiers, which the point functions take along with the
 * player's own state. After the last tier the pass either ends or goes on in equal steps of
 * RepeatPoint, and several functions branch on that.
 */
#include "game/rules/pass_tiers.h"

#include <algorithm>

#include "game/data/master_tables.h"
#include "game/data/tables/pass_tables.h"
#include "game/data/user/user_pass.h"

namespace Orvane::Rules {

namespace {

int TierCount(const PassTiers& pass) { return static_cast<int>(pass.Points.size()); }

}

PassRank HighestRank(PassRank flags)
{
    const int bits = static_cast<int>(flags);
    // The flags can be set together, so the higher one is tested first: 3 is Black.
    return bits & 2 ? PassRank::Black : bits & 1 ? PassRank::Gold : PassRank::Normal;
}

PassTiers TiersOf(std::string_view passID, const MasterTables& tables)
{
    PassTiers pass;
    const auto& tiers = tables.Get<Models::SeasonPassDetailCatalogue>();
    // PointsToTier takes the place in this list for the tier, so the rows have to come in tier
    // order.
    for (const auto& tier : tiers.GetSeasonPassDetailsBySeasonPassId(passID)) pass.Points.push_back(tier.PassPoint);
    const auto* row = tables.Get<Models::SeasonPassMasterCatalogue>().SeasonPasses.Find(passID);
    // Without an item to give, RepeatPoint stays 0 and the pass counts as finished after its last
    // tier.
    if (row && row->ItemType != ItemType::NoneItem && row->ItemCount != 0) pass.RepeatPoint = row->RepeatPoint;
    return pass;
}

int PointsToTier(const PassTiers& pass, int tier)
{
    const int reached = std::min(tier, TierCount(pass));
    return reached <= 0 ? 0 : pass.Points[reached - 1];
}

// The width of the tier being worked on. With Points 100 and 250, a player at position 1 needs 150
// for the second.
int PointsOfCurrentTier(const PassTiers& pass, const UserPass& user)
{
    const int last = TierCount(pass);
    if (user.CurrentTierPosition >= last && pass.RepeatPoint != 0) return pass.RepeatPoint;
    const int tier = std::min(user.CurrentTierPosition + 1, last);  // a finished pass shows its last tier
    return PointsToTier(pass, tier) - PointsToTier(pass, tier - 1);
}

int PointsInCurrentTier(const PassTiers& pass, const UserPass& user)
{
    const int last = TierCount(pass);
    if (user.CurrentTierPosition < last) return user.PassPoint - PointsToTier(pass, user.CurrentTierPosition);
    // With the last tier at 250 and a RepeatPoint of 50, 370 points leave 120, which is 20 into
    // the current step.
    if (pass.RepeatPoint != 0) return (user.PassPoint - PointsToTier(pass, last)) % pass.RepeatPoint;
    return user.PassPoint - PointsToTier(pass, last - 1);
}

std::vector<PassPlace> RewardsToTake(const UserPass& user, int tier)
{
    // Normal opens one track, Gold two and Black three, but no more than the player's data has
    // entries for.
    const int tracks =
        std::min(static_cast<int>(HighestRank(user.Rank)) + 1, static_cast<int>(user.ReceivedTierPosition.size()));
    std::vector<PassPlace> waiting;
    for (int i = 1; i <= std::min(tier, user.CurrentTierPosition); ++i) {
        for (int track = 0; track < tracks; ++track) {
            // One number per track marks the highest tier taken, so everything up to it counts as
            // taken.
            if (user.ReceivedTierPosition[static_cast<std::size_t>(track)] < i) waiting.push_back({i, track});
        }
    }
    return waiting;
}

int RepeatsToTake(const PassTiers& pass, const UserPass& user)
{
    if (pass.RepeatPoint <= 0 || user.CurrentTierPosition < TierCount(pass)) return 0;
    // Counting starts at the last tier or at the points already paid out, whichever is later. With
    // a last tier of 250, steps of 50 and 370 points, two are due; once RepeatPassPoint is 300,
    // only one.
    const int since = std::max(user.RepeatPassPoint, PointsToTier(pass, TierCount(pass)));
    return std::max(user.PassPoint - since, 0) / pass.RepeatPoint;
}

bool HasRewardToTake(const UserPass& user) { return !RewardsToTake(user, user.CurrentTierPosition).empty(); }

int TierOf(const PassTiers& pass, int points)
{
    return static_cast<int>(std::ranges::count_if(pass.Points, [points](int needed) { return needed <= points; }));
}

}
