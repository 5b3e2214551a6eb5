#pragma once

#include <string_view>
#include <vector>

#include "game/data/item.h"
#include "service/game/call.h"

namespace service {

// One draw from a reward table: an item from each of its groups, by weight. A group may well give nothing.
std::vector<AnyItem> DrawRewards(Call& call, std::string_view rewardID);

int DrawGold(Call& call, std::string_view rewardID, std::int64_t coins);  // for coins of a kind, all worth the same

}
