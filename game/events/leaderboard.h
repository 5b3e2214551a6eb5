#pragma once

#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// A place in a leaderboard.
struct LeaderboardInfo {
    std::string UserName;
    std::string IconAsset;
    int Position = 0;  // from 1; 0 for who isn't there yet
    int Score = 0;
};

// The leaderboards of the account service, each under a name. The services write them. A read that fails tells of
// nobody.
namespace LeaderboardUtil {

using List = std::vector<LeaderboardInfo>;

Stream<List> Read(const std::string& name, int start, int count);  // from 0
Stream<List> ReadAround(const std::string& name, const std::string& playerId, int count);
Stream<LeaderboardInfo> ReadPlayer(const std::string& name, const std::string& playerId);

}

}
