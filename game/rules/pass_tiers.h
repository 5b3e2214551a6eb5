#pragma once

#include "game/data/models/season_pass.h"
#include "game/data/user/user_pass.h"

// How far a player is in a season or event pass.
namespace Orvane::Rules {

// The highest track that the flags of a rank unlock.
PassRank HighestRank(PassRank flags);

bool IsRepeatable(const Models::SeasonPass& pass);           // rewards go on after the last tier
int PointsToTier(const Models::SeasonPass& pass, int tier);  // from the start; beyond the last tier as for the last
int PointsOfCurrentTier(const Models::SeasonPass& pass, const UserPass& user);
int PointsInCurrentTier(const Models::SeasonPass& pass, const UserPass& user);  // collected of those

bool HasRewardToTake(const UserPass& user);

}
