/*
 * Lets a thinking enemy be thrown and find its way back. A blow reaches BeginKnockBack through the
 * manager's event, Step then flies the arc, and OnLanded tells the manager, whose end event leads
 * to EndKnockBack.
 */
#include "game/enemies/knock_backable_behaviour.h"

#include "engine/rx/time.h"
#include "game/enemies/ai/change_state_action.h"
#include "game/enemies/ai/enemy_action_executor.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

FIELDS(KnockBackableBehaviour, BASE(CustomizableBehaviour), KnockBackManager, ChangeStateAction)

void KnockBackableBehaviour::Initialize(Orvane::EnemyController& controller)
{
    CustomizableBehaviour::Initialize(controller);
    MotionController()->PlayAction("idle", 0);
    KnockBackManager->StartKnockBackEvent().Subscribe([this](const auto&) { BeginKnockBack(); }).AddTo(this);
    KnockBackManager->EndKnockBackEvent().Subscribe([this](Unit) { EndKnockBack(); }).AddTo(this);
    // Without this action there are no states, so no stun tree is built. With it, the tree waits
    // out the flight and then returns to Infight.
    if (ChangeStateAction) {
        const auto fight = [] { return Orvane::ChangeStateAction::To(State::Infight); };
        SetBehaviour(State::Stun,
                     BehaviourTreeBuilder::Create()
                         .Sequence("ノックバックが終わるまで待機")
                         .WaitCondition("待機", [this] { return !IsKnockbacking(); })
                         .EnemyAction("攻撃ステートへ以降", CreateExecutor(*ChangeStateAction, *this, fight))
                         .End());
    }
    HoldPosition();
    OnInitialize();
}

void KnockBackableBehaviour::Step()
{
    if (IsKnockbacking()) {
        const float way = _arc.Step(Time().delta);
        // The arc gives the way along the lane here; its height goes out through GetSpeedY.
        if (auto* movement = LaneMovement()) movement->Update(way);
    }
    OnStep();
    CustomizableBehaviour::Step();
}

// A blow in the air begins the arc anew.
void KnockBackableBehaviour::BeginKnockBack()
{
    _arc.Begin();
    // Drops the updaters that led it so far, so they do not steer during the flight; HoldPosition
    // can set them again after landing.
    OverrideUpdaterY({});
    OverrideUpdaterZ({});
    // Remote copies fly too, but leave the change of state to the one that decides.
    if (ChangeStateAction && !IsRemote()) {
        std::ignore = CallEnemyAction(1, *ChangeStateAction, Orvane::ChangeStateAction::To(State::Stun));
    }
    OnStartKnockBack();
}

void KnockBackableBehaviour::OnLanded()
{
    // Ordinary landings pass without an end event.
    if (IsKnockbacking()) KnockBackManager->Complete();
}

void KnockBackableBehaviour::EndKnockBack()
{
    HoldPosition();
    OnEndKnockBack();
}

}
