/*
 * Distracts a boss, brings him within reach and has him perform one action, on a call to Do or by
 * itself once a stun is over. OnUpdate keeps that as a debt until he is free for it. The flow
 * lives in _doing, so clearing this ends it midway.
 */
#include "game/bosses/kaerazu/first_thing.h"

#include <utility>

#include "engine/rx/time.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"

namespace Orvane {

FIELDS(FirstThing, AfterRush, ComeTime, LandTime)

void FirstThing::Do(const Ref<EnemySkillAction>& action, float after)
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    if (boss && action) _doing = ComeAndDo(boss, action, after).Subscribe([](Unit) {});
}

void FirstThing::Wait(bool does)
{
    // Set before the flow is cleared, since its end reads this to leave him distracted.
    _waits = does;
    if (does) _doing.Clear();
}

void FirstThing::OnUpdate()
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    if (!boss) return;
    const auto state = boss->CurrentState().Value();
    const bool isStunned = state == BehaviourState::Stun;
    // Noted even while waiting, so a stun that ends then is still answered after Wait(false).
    _owes |= std::exchange(_wasStunned, isStunned) && !isStunned;
    if (_waits) return;
    if (isStunned) _doing.Clear();
    constexpr float breath = 0.1f;
    const bool isAngry = state == BehaviourState::Anger || boss->AngerRateValue() >= 1;
    if (!_owes || isStunned || isAngry || boss->IsDistracted()) return;
    _owes = false;
    Do(AfterRush, breath);
}

Flow<Unit> FirstThing::ComeAndDo(Ref<BossCustomizableBehaviour> boss, Ref<EnemySkillAction> action, float after)
{
    const Scoped end(Subscription::Of([this, boss] {
        if (boss && !_waits) boss->Distract(false);  // else he has something else in mind instead
    }));
    boss->Distract(true);
    const Scoped spared = boss->Shields().SpareLast();
    if (after > 0) co_await Timer(after);
    if (!boss) co_return;
    boss->ComeNear();
    bool walks = false;
    for (const double began = Time().game; boss && !boss->IsInReach() && Time().game < began + ComeTime;) {
        co_await NextFrame();
        if (!boss) co_return;
        // Let go only while he is near but not yet in reach; if that ever happened, he needs
        // LandTime as well. After a rush the defaults give at most about 0.1 + 1.4 + 0.25 = 1.75
        // seconds before the action.
        boss->Distract(!boss->IsNear() || boss->IsInReach());
        walks |= !boss->IsDistracted();
    }
    if (!boss) co_return;
    boss->Distract(true);
    if (walks) co_await Timer(LandTime);
    co_await Perform(*action);
}

}
