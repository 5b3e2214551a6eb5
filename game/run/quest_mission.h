#pragma once

#include "engine/rx/subscription.h"
#include "framework/names.h"

namespace Orvane {

class RunCoordinator;

// What the missions of a quest are judged by after a run.
namespace QuestMission {

class QuestMissionManager {
public:
    explicit QuestMissionManager(RunCoordinator& run);

    int DefeatEnemy = 0;  // bosses don't count
    int ConflictGimmick = 0;
    int BreakBossWeaknessPoint = 0;
    int TakeMaxDamageForBoss = 0;  // the largest single blow

    Life life;
};

}

}
