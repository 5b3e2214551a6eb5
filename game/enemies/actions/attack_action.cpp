/*
 * Gives enemy attacks their shared timing: delays, motion, effects and the moment the ground mark
 * appears. A concrete attack joins these streams with its own blow. Objects bound through
 * EndWithFight are reset when _endOfFight fires, which SkillInitialize ties to the enemy's stun
 * and fall.
 */
#include "game/enemies/actions/attack_action.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/data/models/enemy.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(AttackAction, BASE(EnemySkillAction), ActionName, ActionSFXParam, StartActionTime, AfterActionTime,
       StartEffectTime, Effects, SpawnObject, KnownAfter, KnownTime)

void AttackAction::SkillInitialize()
{
    const auto isStunned =
        Parent().CurrentState().Map([](BehaviourState state) { return state == BehaviourState::Stun; });
    const auto hasFallen = RunCoordinator::Instance().Events.DefeatEnemyEvent.Map(
        [this](const EnemyController* fallen) { return fallen == &Enemy(); });
    // Both streams also carry false, for other states and other enemies, so only true may end the
    // fight.
    Merge(isStunned, hasFallen).IsTrue().Subscribe([this](bool) { _endOfFight.OnNext(); }).AddTo(this);
}

Stream<Unit> AttackAction::After(float seconds, Function<void()> act)
{
    // Defer starts the clock at subscription, so a stream built early loses no time before it is
    // joined with others.
    return Defer([seconds, act] { return Timer(seconds).ToUnit().Do([act](const Unit&) { act(); }); });
}

Flow<Unit> AttackAction::PlayMotion(int priority)
{
    co_await Timer(StartActionTime);
    co_await PlayAndWait(ActionName, priority);
    co_await Timer(AfterActionTime);
}

Stream<Unit> AttackAction::PlayEffects()
{
    return After(StartEffectTime, [this] {
        for (std::size_t i = 0; i < Effects.size(); ++i) ShowEffect(i);
    });
}

// All that is scenic on it begins anew.
void AttackAction::ShowEffect(std::size_t index) const
{
    if (index >= Effects.size() || !Effects[index]) return;
    Effects[index]->SetActive(false);
    Effects[index]->SetActive(true);
}

float AttackAction::MarkAfter(float first, float strike) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!IsKnown() || (party && party->Hits().IsUnsettled())) return first;
    // With first 0.5, strike 2 and KnownTime 0.8 the mark comes at 1.2; with strike 1 it stays at
    // 0.5, since it may not come before first.
    return std::max(first, strike - KnownTime);
}

int AttackAction::NextWay(int all) const
{
    // With all = 4, the counts 0 to 3 give themselves and later ones draw from Range(2, 4).
    return TimesDone() < all ? TimesDone() : SharedRandom().Range(all / 2, all);
}

const LaneMovement& AttackAction::LaneMovement() const
{
    const auto* movement = Enemy().LaneMovement();
    if (!movement) throw InvalidOperationException("the attacker is on no lane");
    return *movement;
}

Ref<Entity> AttackAction::FindNamed(const Models::EnemySkillData* skill) const
{
    // Empty without a skill or a name, which sends FindSetting to its search among the children.
    return skill && !skill->AttackParamName.empty() ? Self().Find(skill->AttackParamName) : Ref<Entity>();
}

}
