#include "game/combat/battlefield.h"

namespace Orvane {

void Battlefield::Reset()
{
    WasRunning.Set(false);
    IsStopMotion = false;
    Hp.Set(0);
    MaxHp.Set(0);
    ElapsedTime.Set(0);
    TimeLimit.Set(0);
    BasePosition.Set(0);
    Parties.clear();
    MyParty = nullptr;
    Enemies.clear();
    IsBossBattle.Set(false);
    IsBossStunned.Set(false);
    BossID.clear();
    Target = nullptr;
    AttackRateOneTap = 1;
    AllRushDamage = 0;
}

}
