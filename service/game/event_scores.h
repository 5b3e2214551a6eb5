#pragma once

#include "service/game/run_report.h"

// What runs in an event earn besides the rewards of their quest. All of it only when cleared and paid.
namespace service {

Server::BossEventResult ScoreBoss(Call& call, const RunReport& run, Server::BossEventScoreData told);
Server::TowerEventResult ScoreTower(Call& call, const RunReport& run, Server::TowerEventData told);
Server::TreasureHunterResult CountTreasures(Call& call, const RunReport& run, std::vector<int> told);

}
