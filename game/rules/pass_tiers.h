#pragma once

#include <string_view>
#include <vector>

#include "game/data/item.h"

namespace Orvane {
class MasterTables;
struct UserPass;
}

// How far a player is in a season or event pass.
namespace Orvane::Rules {

// The highest track that the flags of a rank unlock.
PassRank HighestRank(PassRank flags);

// What the tables say of a pass. The game keeps it with the pass's model.
struct PassTiers {
    std::vector<int> Points;  // from the start to each tier
    int RepeatPoint = 0;      // for each reward after the last tier; 0: the pass ends there
};
PassTiers TiersOf(std::string_view passID, const MasterTables& tables);

int PointsToTier(const PassTiers& pass, int tier);  // from the start; beyond the last tier as for the last
int PointsOfCurrentTier(const PassTiers& pass, const UserPass& user);
int PointsInCurrentTier(const PassTiers& pass, const UserPass& user);  // collected of those

// ---- Rewards

struct PassPlace {
    int Tier;   // from 1
    int Track;  // 0 to 2: the normal, the gold and the black one
};

// What the player may take up to that tier and hasn't yet: tier by tier, in each the tracks in their order.
std::vector<PassPlace> RewardsToTake(const UserPass& user, int tier);
int RepeatsToTake(const PassTiers& pass, const UserPass& user);  // how often the reward after the last tier
bool HasRewardToTake(const UserPass& user);

int TierOf(const PassTiers& pass, int points);  // how many tiers are reached with them

}
