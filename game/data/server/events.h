/*
 * Holds the requests and replies for the tower ranking and the roulette bingo, each reply built on
 * FromServer.
 */
#pragma once

#include <cstdint>
#include <utility>

#include "game/data/server/user_parts.h"

// The ranking of the trial tower and the roulette bingo.
namespace Orvane::Server {

ENUM(RankingType, TotalScore = 0, BestRushDamage = 1)
ENUM(ListType, Top50 = 0, Range = 1)

struct TowerRankingUserDetail {
    int Rank = 0;
    std::string UserID;
    std::vector<OwnedCharacter> Party;
    std::int64_t Score = 0;
};

// The members bear the names of their types, which are therefore written with Server:: in front;
// the bare name would change its meaning inside the struct. Left unset, both are 0: TotalScore and
// Top50.
struct GetTowerRankingRequest {
    Server::RankingType RankingType = {};
    Server::ListType ListType = {};
};
struct GetTowerRankingResponse : FromServer {
    std::vector<TowerRankingUserDetail> Ranking;
};

struct GetRouletteBingoRequest {
    std::string RouletteBingoID;
};
struct GetRouletteBingoResponse : FromServer {
    UserRouletteBingo RouletteBingo;
};

struct DrawRouletteRequest {
    std::string RouletteBingoID;
};
// TreHun is added here because UserParts has no such list.
struct DrawRouletteResponse : FromServer, UserParts {
    UserRouletteBingo RouletteBingo;
    std::vector<std::pair<int, AnyItem>> PanelRewards;  // by the panel's position
    std::vector<std::pair<int, AnyItem>> BingoRewards;  // by the line's
    bool IsComplete = false;
    Parts<UserTreasureHunter> TreHun;
};

}
