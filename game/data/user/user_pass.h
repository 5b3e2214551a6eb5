#pragma once

#include <string>
#include <vector>

#include "game/data/item.h"

namespace Orvane {

struct UserPass {
    std::string ID;
    PassRank Rank = {};
    int CurrentTierPosition = 0;            // how many tiers are reached
    std::vector<int> ReceivedTierPosition;  // how far the rewards were taken: normal, gold and black ones
    int PassPoint = 0;
    int RepeatPassPoint = 0;
    bool Boostable = false;
};

}
