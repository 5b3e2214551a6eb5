#pragma once

#include "engine/rx/flow.h"
#include "engine/rx/subject.h"
#include "game/run/act_sync_manager.h"

// A run is a chain of acts: the journey, then an act for each boss, and perhaps a bonus stage. An act is over when it
// hands over the section that the next one is about, or none at the end of the run.
namespace Orvane {

namespace Models {
struct TreasureHunterMission;
}
class EnemyController;
class ISection;

// What the run's scene shows at the turning points. Each stream ends with what it shows.
class IJourneyActDirector {
public:
    virtual ~IJourneyActDirector() = default;
    virtual Stream<Unit> PlayBeginJourneyActDirection() = 0;
    virtual Stream<Unit> PlayEndJourneyActDirection() = 0;
};
class IBossActDirector {
public:
    virtual ~IBossActDirector() = default;
    virtual Stream<Unit> PlayBeginBossActDirection(EnemyController& boss) = 0;
    virtual Stream<Unit> PlayEndBossActDirection(EnemyController& boss) = 0;
};
class IExtraBossActDirector {
public:
    virtual ~IExtraBossActDirector() = default;
    virtual Stream<Unit> PlayBeginExtraBossActDirection(EnemyController& boss) = 0;
    virtual Stream<Unit> PlayEndExtraBossActDirection(EnemyController& boss) = 0;
};
class IBonusActDirector {
public:
    virtual ~IBonusActDirector() = default;
    virtual Stream<Unit> PlayBeginBonusActDirection(const Models::TreasureHunterMission& mission) = 0;
    virtual Stream<Unit> PlayEndBonusActDirection() = 0;
};
class ActDirector : public IJourneyActDirector,
                    public IBossActDirector,
                    public IExtraBossActDirector,
                    public IBonusActDirector {};

class IAct {
public:
    virtual ~IAct() = default;
    virtual Flow<ISection*> Start() = 0;

    Life life;
};

// The ordinary sections, up to the gate before the first boss.
class JourneyAct final : public IAct {
public:
    explicit JourneyAct(IJourneyActDirector& journeyActDirector) : _director(journeyActDirector) {}
    Flow<ISection*> Start() override;

private:
    IJourneyActDirector& _director;
};

// What the two kinds of boss fight have in common; they differ in how the party gets there and in what is shown.
class BossActBase : public IAct {
public:
    BossActBase(ActSyncManager& actSyncManager, ISection& targetSection)
        : _actSyncManager(actSyncManager), _targetSection(targetSection)
    {
    }
    Flow<ISection*> Start() final;

protected:
    virtual Stream<Unit> Approach() { return ReturnUnit(); }
    virtual Stream<Unit> PlayBegin(EnemyController& boss) = 0;
    virtual Stream<Unit> PlayEnd(EnemyController& boss) = 0;
    virtual void BeginBattle() {}

    ActSyncManager& _actSyncManager;
    ISection& _targetSection;
};

class BossAct final : public BossActBase {
public:
    BossAct(ActSyncManager& actSyncManager, IBossActDirector& actDirector, ISection& targetSection)
        : BossActBase(actSyncManager, targetSection), _director(actDirector)
    {
    }

private:
    Stream<Unit> PlayBegin(EnemyController& boss) override { return _director.PlayBeginBossActDirection(boss); }
    Stream<Unit> PlayEnd(EnemyController& boss) override { return _director.PlayEndBossActDirection(boss); }
    void BeginBattle() override;

    IBossActDirector& _director;
};

class ExtraBossAct final : public BossActBase {
public:
    ExtraBossAct(ActSyncManager& actSyncManager, IExtraBossActDirector& actDirector, ISection& targetSection)
        : BossActBase(actSyncManager, targetSection), _director(actDirector)
    {
    }

private:
    Stream<Unit> Approach() override;
    Stream<Unit> PlayBegin(EnemyController& boss) override { return _director.PlayBeginExtraBossActDirection(boss); }
    Stream<Unit> PlayEnd(EnemyController& boss) override { return _director.PlayEndExtraBossActDirection(boss); }

    IExtraBossActDirector& _director;
};

// A stretch full of treasure for those who fulfilled the boss's mission. It always ends the run.
class BonusAct final : public IAct {
public:
    BonusAct(ActSyncManager& actSyncManager, IBonusActDirector& actDirector, ISection& targetSection)
        : _actSyncManager(actSyncManager), _director(actDirector), _targetSection(targetSection)
    {
    }
    Flow<ISection*> Start() override;

private:
    ActSyncManager& _actSyncManager;
    IBonusActDirector& _director;
    ISection& _targetSection;
};

}
