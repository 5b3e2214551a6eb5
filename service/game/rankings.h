#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/data/server/events.h"
#include "game/data/server/run.h"
#include "service/names.h"
#include "service/store/standings.h"

namespace service {

// Who is the best in an event. The higher score stands first, among equals the one who was there first.
class Rankings {
public:
    explicit Rankings(Database& database);

    // A score below the player's best changes nothing. The party is the one that reached it.
    Server::UpdateRanking Enter(std::string_view ranking, const std::string& player, std::int64_t score,
                                const std::vector<OwnedCharacter>& party, DateTime now);
    Server::UpdateRanking Look(std::string_view ranking, const std::string& player);  // before and after are the same
    std::vector<Server::TowerRankingUserDetail> List(std::string_view ranking, int firstRank, int count);

private:
    Database& _database;
    Standings _standings;
};

// Each event of a tower has two.
std::string RankingOf(std::string_view eventID, Server::RankingType type);

}
