#pragma once

#include <memory>

#include "engine/rx/subject.h"
#include "game/data/treasure_hunter_mission.h"

namespace engine::net {
struct EventRaised;
}

namespace Orvane {

namespace Models {
struct TreasureHunterMission;
}
class RunCoordinator;

ENUM(BonusStageMissionResultType, None = 0, Failed = 1, Success = 2)

// The mission that a treasure hunt's boss brings: take so much of his life, keep so much of one's own, or rush hard
// enough, perhaps within a time. The host draws it and judges it once; whoever sees it met or missed tells the host.
class TreasureHunterBoss {
public:
    explicit TreasureHunterBoss(RunCoordinator& run) : _run(run) {}
    void BeginShared();

    void Draw();                                         // the host's, at the start of the journey
    void Decide(int missionsNumber, int missionNumber);  // everybody, when the host's choice arrives
    std::shared_ptr<const Models::TreasureHunterMission> Mission() const { return _mission; }  // none before

    void SetBossBattleTime();                         // the fight begins
    void SendClear(TreasureHunterMission condition);  // it may have been met just now
    const Property<BonusStageMissionResultType>& Result() const { return _result; }

    Subject<Unit> OnDecided;  // for the panel that shows it
    Subject<Unit> OnBattleStarted;

private:
    bool IsInTime() const;
    bool IsMet() const;
    void Request(bool isMet);

    RunCoordinator& _run;
    std::shared_ptr<const Models::TreasureHunterMission> _mission;
    Property<BonusStageMissionResultType> _result{BonusStageMissionResultType::None};
    float _bossBattleTime = 0;  // 0: not yet
    bool _hasAsked = false;     // this member has told the host of a failure
    bool _isJudged = false;     // by this member, as the host
};

}
