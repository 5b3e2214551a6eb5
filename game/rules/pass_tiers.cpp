#include "game/rules/pass_tiers.h"

#include <algorithm>

namespace Orvane::Rules {

namespace {

int TierCount(const Models::SeasonPass& pass) { return static_cast<int>(pass.Details.size()); }

}

PassRank HighestRank(PassRank flags)
{
    const int bits = static_cast<int>(flags);
    return bits & 2 ? PassRank::Black : bits & 1 ? PassRank::Gold : PassRank::Normal;
}

bool IsRepeatable(const Models::SeasonPass& pass)
{
    return pass.RepeatPoint != 0 && pass.ItemType != ItemType::NoneItem && pass.ItemCount != 0;
}

int PointsToTier(const Models::SeasonPass& pass, int tier)
{
    const int reached = std::min(tier, TierCount(pass));
    return reached <= 0 ? 0 : pass.Details[reached - 1].PassPoint;
}

int PointsOfCurrentTier(const Models::SeasonPass& pass, const UserPass& user)
{
    const int last = TierCount(pass);
    if (user.CurrentTierPosition >= last && IsRepeatable(pass)) return pass.RepeatPoint;
    const int tier = std::min(user.CurrentTierPosition + 1, last);  // a finished pass shows its last tier
    return PointsToTier(pass, tier) - PointsToTier(pass, tier - 1);
}

int PointsInCurrentTier(const Models::SeasonPass& pass, const UserPass& user)
{
    const int last = TierCount(pass);
    if (user.CurrentTierPosition < last) return user.PassPoint - PointsToTier(pass, user.CurrentTierPosition);
    if (IsRepeatable(pass)) return (user.PassPoint - PointsToTier(pass, last)) % pass.RepeatPoint;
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
