#pragma once

#include <string>
#include <vector>

#include "engine/rx/subject.h"
#include "game/combat/combatants.h"

namespace Orvane {

// What combat must know of the run around it: `Own<Battlefield>()`. The run's coordinator keeps it true, and begins it
// anew with each run; combat only reads it.
struct Battlefield {
    Property<bool> WasRunning;  // states, cool times and skills wait until the run runs
    bool IsStopMotion = false;  // the tutorial holds everybody still: states wait too
    Property<std::int32_t> Hp;  // of all members together
    Property<std::int32_t> MaxHp;
    Property<float> ElapsedTime;   // seconds of the run
    Property<float> TimeLimit;     // what is left of them
    Property<float> BasePosition;  // how far the course has been run

    // Whoever takes part enters by himself, in the order in which they come. Who has left reads as none.
    std::vector<Ref<IParty>> Parties;
    std::vector<Ref<Status>> Enemies;
    void Enter(IParty& party);
    void Enter(Status& enemy);
    Ref<IParty> MyParty;  // of this device's member

    Property<bool> IsBossBattle;
    Property<bool> IsBossStunned;  // the time of the rush
    Property<std::string> BossID;  // empty without a boss
    Ref<Status> Target;            // of the rush
    float AttackRateOneTap = 1;
    std::int32_t AllRushDamage = 0;  // of all members, until the rush's staging takes it back to 0

    Subject<Unit> DefeatEnemyEvent;
    Subject<Ref<IParty>> DamageEvent;  // who took it

    void Reset();
};

}
