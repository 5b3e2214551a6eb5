#include "engine/rx/time.h"
#include "game/enemies/ai/enemy_action.h"
#include "game/enemies/ai/range_box.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/knock_backable_behaviour.h"
#include "game/motions/motion_controller_base.h"
#include "game/motions/skeletal_mesh_blinker.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

// Two ordinary enemies without a tree: each copy does by itself what its surroundings and its blows make it do.

namespace Orvane {

// Hides under a shield that the first blow knocks off; until then nothing hurts it by more than 1.
class ShellbackBehaviour final : public KnockBackableBehaviour {
protected:
    void OnInitialize() override { EnemyController().IsSpecialInvincible = true; }
    void OnStep() override;
    void OnStartKnockBack() override { _attack.Clear(); }
    void OnEndKnockBack() override;

private:
    Ref<EnemySkillAction> SpawnAttackAction;
    Ref<Entity> Shield;
    RangeBox Range;
    float ShotInterval = 0;  // seconds between its attacks

    SerialSubscription _attack;
    double _rest = 0;  // until then
};

// Smoulders, and bursts a while after it has been hit too often or a party has come too near.
class BlinkbombBehaviour final : public KnockBackableBehaviour {
protected:
    void OnInitialize() override {}
    void OnStep() override;
    void OnStartKnockBack() override { Count(); }

private:
    void Count();
    void Light();
    void Explode();

    Ref<EnemySkillAction> SpawnAttackAction;
    Ref<Orvane::SkeletalMeshBlinker> SkeletalMeshBlinker;
    float ExplosionInterval = 0;      // seconds from the last blow to the end
    int BlowCount = 0;                // that it stands
    float LastKnockbackDistance = 0;  // of the last ones
    float FuseDistance = 0;           // before a party
    int _nowCount = 0;
    bool _isLit = false;
};

FIELDS(ShellbackBehaviour, BASE(KnockBackableBehaviour), SpawnAttackAction, Shield, Range, ShotInterval)
FIELDS(BlinkbombBehaviour, BASE(KnockBackableBehaviour), SpawnAttackAction, SkeletalMeshBlinker, ExplosionInterval,
       BlowCount, LastKnockbackDistance, FuseDistance)

namespace {

Stream<bool> Perform(EnemySkillAction& action)
{
    const auto create = action.CreateParamCreator(nullptr);
    return action.Action(EnemySkillActionParam{-1, create ? create() : ActionParam()}.Pack());
}

}

void ShellbackBehaviour::OnStep()
{
    if (_attack.IsRunning() || IsKnockbacking() || Time().game < _rest || !Range.HoldsPlayer(Self())) return;
    _attack = Perform(*SpawnAttackAction).Finally([this] { _rest = Time().game + ShotInterval; }).Subscribe();
}

void ShellbackBehaviour::OnEndKnockBack()
{
    if (!Shield->IsActiveSelf()) return;
    SoundPlayer::Instance().PlaySFX("se_stage_item_drop");
    Shield->SetActive(false);
    EnemyController().IsSpecialInvincible = false;
}

void BlinkbombBehaviour::OnStep()
{
    if (_isLit || FuseDistance <= 0 || !LaneMovement()) return;
    if (LaneMovement()->Position() - RunCoordinator::Instance().BasePosition() < FuseDistance) Light();
}

void BlinkbombBehaviour::Count()
{
    ++_nowCount;
    if (_nowCount == BlowCount - 1) SetKnockbackDistance(LastKnockbackDistance);
    if (_nowCount == BlowCount && EnemyController().HP() > 0) Light();
}

void BlinkbombBehaviour::Light()
{
    if (std::exchange(_isLit, true)) return;
    MotionController()->PlayAction("warn", 1);
    RunCoordinator::Instance().PlaySFX("se_enemy_attack_burn");
    SkeletalMeshBlinker->SetBlink(true);
    Timer(ExplosionInterval).Subscribe([this](std::int64_t) { Explode(); }).AddTo(this);
}

// Its owner takes it away from everybody: hidden it would still be a target.
void BlinkbombBehaviour::Explode()
{
    if (EnemyController().IsDead()) return;
    Perform(*SpawnAttackAction)
        .Finally([self = Ref<Orvane::EnemyController>(&EnemyController())] {
            if (self && !self->IsDead()) self->ForceDestroy();
        })
        .Subscribe()
        .AddTo(this);
}

}
