#pragma once

#include <string>
#include <vector>

#include "game/data/models/event.h"

namespace Orvane {

// What a player takes upon himself in a boss battle, for a better score. Filled by nobody yet.
struct BossBattleParam {
    std::string LeaderboardName;
    std::vector<Models::BossBattleChallenge> BattleChallenges;
    bool FirstCondition = false;  // whether he has chosen it; likewise
    bool SecondCondition = false;
    bool ThirdCondition = false;
};

}
