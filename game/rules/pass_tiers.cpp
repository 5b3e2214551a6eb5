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
    return bits & 2 ? PassRank::Black : bits & 1 ? PassRank::Gold : PassRank::Normal;
}

PassTiers TiersOf(std::string_view passID, const MasterTables& tables)
{
    PassTiers pass;
    const auto& tiers = tables.Get<Models::SeasonPassDetailCatalogue>();
    for (const auto& tier : tiers.GetSeasonPassDetailsBySeasonPassId(passID)) pass.Points.push_back(tier.PassPoint);
    const auto* row = tables.Get<Models::SeasonPassMasterCatalogue>().SeasonPasses.Find(passID);
    if (row && row->ItemType != ItemType::NoneItem && row->ItemCount != 0) pass.RepeatPoint = row->RepeatPoint;
    return pass;
}

int PointsToTier(const PassTiers& pass, int tier)
{
    const int reached = std::min(tier, TierCount(pass));
    return reached <= 0 ? 0 : pass.Points[reached - 1];
}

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
    if (pass.RepeatPoint != 0) return (user.PassPoint - PointsToTier(pass, last)) % pass.RepeatPoint;
    return user.PassPoint - PointsToTier(pass, last - 1);
}

bool HasRewardToTake(const UserPass& user)
{
    const auto tracks = static_cast<std::size_t>(HighestRank(user.Rank)) + 1;
    const auto& received = user.ReceivedTierPosition;
    const auto end = received.begin() + static_cast<std::ptrdiff_t>(std::min(tracks, received.size()));
    return std::any_of(received.begin(), end, [&](int tier) { return tier < user.CurrentTierPosition; });
}

}
