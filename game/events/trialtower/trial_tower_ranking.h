#pragma once

#include <optional>
#include <vector>

#include "engine/rx/flow.h"
#include "game/data/server/events.h"

namespace Orvane {

// A place in a ranking of a trial tower.
struct TrialTowerRankData {
    int Rank = 0;
    std::string UserID;
    std::int64_t Score = 0;
    std::vector<OwnedCharacter> Characters;  // who ran then
    std::string UserName;                    // which another service knows

    std::string ScoreText() const;
    std::string RankText() const;
};

struct TrialTowerRankingData {
    using List = std::vector<TrialTowerRankData>;

    std::optional<TrialTowerRankData> MyRank;
    List MyRankList;  // who is around the player
    List TopRankList;
    std::string RewardImage;

    void SetMyRankList(List list);
};

namespace TrialTowerRanking {

// With the names, or without where nobody reads them.
Flow<TrialTowerRankingData::List> Load(Server::RankingType type, Server::ListType list);
Flow<TrialTowerRankingData::List> LoadNamed(Server::RankingType type, Server::ListType list);

}

}
