#pragma once

#include "game/ingame/run_finish.h"
#include "game/run/run_tallies.h"

namespace Orvane {

class RunCoordinator;
namespace QuestMission {
class QuestMissionManager;
}

// What happened in a run, as the server is told.
RunEnd ReportOf(const RunCoordinator& run);
std::vector<Server::EnemyDrop> DropsOf(const std::vector<RunTallies::MaterialDrop>& drops);
void AddMissions(const QuestMission::QuestMissionManager& missions, Server::QuestData& counts);

}
