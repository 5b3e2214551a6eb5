#pragma once

#include "game/run/act.h"

namespace Orvane {

// Nothing is shown at the turning points of a run.
class QuietDirector : public ActDirector {
public:
    Stream<Unit> PlayBeginJourneyActDirection() override { return ReturnUnit(); }
    Stream<Unit> PlayEndJourneyActDirection() override { return ReturnUnit(); }
    Stream<Unit> PlayBeginBossActDirection(EnemyController&) override { return ReturnUnit(); }
    Stream<Unit> PlayEndBossActDirection(EnemyController&) override { return ReturnUnit(); }
    Stream<Unit> PlayBeginExtraBossActDirection(EnemyController&) override { return ReturnUnit(); }
    Stream<Unit> PlayEndExtraBossActDirection(EnemyController&) override { return ReturnUnit(); }
    Stream<Unit> PlayBeginBonusActDirection(const Models::TreasureHunterMission&) override { return ReturnUnit(); }
    Stream<Unit> PlayEndBonusActDirection() override { return ReturnUnit(); }
};

}
