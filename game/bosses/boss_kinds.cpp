/*
 * Gives single bosses what sets them apart from the common behaviour: pauses in their trees, a
 * stricter rule for showing marks, and answers to a new state, a gained buff or a landing. All of
 * it hangs on virtual hooks of BossCustomizableBehaviour. Bosses with nothing but a field list
 * here take everything from their parent class.
 */
#include "game/bosses/boss_kinds.h"

#include "engine/animation/particle_system.h"
#include "game/combat/state.h"
#include "game/combat/state_manager.h"
#include "game/enemies/actions/shot_actions.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

FIELDS(BossStreightBehaviour, BASE(BossCustomizableBehaviour))
FIELDS(WeaverBehaviour, BASE(BossCustomizableBehaviour))
FIELDS(OkeanosBehaviour, BASE(BossCustomizableBehaviour))
FIELDS(QueenBehaviour, BASE(BossCustomizableBehaviour))
FIELDS(MiniBossBehaviour, BASE(BossCustomizableBehaviour))
FIELDS(BossAmphitheaterBehaviour, BASE(BossCustomizableBehaviour))
FIELDS(IzanagiBehaviour, BASE(BossCustomizableBehaviour))
FIELDS(BahamutBehaviour, BASE(BossCustomizableBehaviour), BuffEffect)
FIELDS(InariBehaviour, BASE(BossCustomizableBehaviour), LandEffect, LandingMotionName)

namespace {

void PlayEffect(const Ref<Entity>& effect)
{
    const auto particles = effect ? effect->GetInChildren<ParticleSystem>() : Ref<ParticleSystem>();
    if (particles) particles->Restart();
}

}

void BossStreightBehaviour::AddMoment(BehaviourTreeBuilder& tree, Moment moment)
{
    // The base puts its nodes in first, so the pause follows them.
    BossCustomizableBehaviour::AddMoment(tree, moment);
    if (moment == Moment::Far) tree.Wait("待機", 0.3f);
}

void QueenBehaviour::OnStateChanged()
{
    // Each change into a state other than Outrange resets, so going from Infight to Anger does it
    // too.
    if (CurrentState().Value() == State::Outrange) return;
    for (const auto& reload : Self().GetAllInChildren<ReloadAttackAction>()) reload->Reset();
}

// ---- On two places ----

bool BossAmphitheaterBehaviour::ShowsMarks() const
{
    // IsNear() of the base asks this as well, so in mid-leap he doesn't count as near, even with
    // his place already set to Front.
    return BossCustomizableBehaviour::ShowsMarks() && _currentPlace == Place::Front && IsGrounded();
}

void BossAmphitheaterBehaviour::AddMoment(BehaviourTreeBuilder& tree, Moment moment)
{
    BossCustomizableBehaviour::AddMoment(tree, moment);
    if (moment == Moment::Near || moment == Moment::Far) tree.Wait("待機", 0.4f);
}

void BahamutBehaviour::OnInitialize()
{
    EnemyController()
        .GetStateManager()
        .OnAddState(*EnemyController().GetStatuses().front(), true)
        .Filter([](const StatePtr& state) { return state->StateType == Orvane::StateType::Buff; })
        .Subscribe([this](const StatePtr&) {
            ++_buffCount;
            PlayEffect(BuffEffect);
        })
        .AddTo(this);
}

void InariBehaviour::OnStep()
{
    // True for a single step: the next one finds _wasGrounded already true. That value also starts
    // as true, so a boss who begins on the ground plays no landing.
    const bool hasLanded = IsGrounded() && !_wasGrounded;
    _wasGrounded = IsGrounded();
    if (!hasLanded) return;
    PlayEffect(LandEffect);
    MotionController()->PlayAction(LandingMotionName, 0);
}

}
