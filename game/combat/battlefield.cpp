#include "game/combat/battlefield.h"

#include <algorithm>

#include "game/combat/status.h"

namespace Orvane {

namespace {

template<class T> void Add(std::vector<Ref<T>>& all, T& one)
{
    std::erase_if(all, [](const auto& each) { return !each; });
    if (std::ranges::find(all, Ref<T>(&one)) == all.end()) all.push_back(&one);
}

}

void Battlefield::Enter(IParty& party) { Add(Parties, party); }
void Battlefield::Enter(Status& enemy) { Add(Enemies, enemy); }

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
    BossID.Set("");
    Target = nullptr;
    AttackRateOneTap = 1;
    AllRushDamage = 0;
}

}
