#include "engine/animation/animator.h"
#include "engine/core/fields.h"
#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "game/motions/effect_manager.h"
#include "game/player/dash_and_brake.h"
#include "game/player/liftable.h"
#include "game/player/player_controller.h"
#include "game/run/field.h"
#include "game/run/layer.h"
#include "game/run/objects/gimmick.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Breaks under a blow, or when a party runs into it. Who brakes only bumps against it.
class PotTrap final : public Gimmick {
public:
    void OnHit();  // to all members

private:
    void Initialize() override;
    void OnTriggerEnter(const Touch& touch) override;

    Ref<engine::Animator> Animator;
    bool IsAttackBreak = true;
    bool _isBroken = false;
};

FIELDS(PotTrap, Animator, IsAttackBreak)
CALLS(Anybody, PotTrap, OnHit)

void PotTrap::Initialize()
{
    Gimmick::Initialize();
    if (!GetInChildren<Liftable>()) Field::SetUpdateMode(Self(), Field::UpdateMode::Relative);
    _isBroken = false;
}

void PotTrap::OnTriggerEnter(const Touch& touch)
{
    const int layer = touch.other->Self().layer;
    const auto liftable = GetInChildren<Liftable>();
    const auto party = touch.other->GetInParent<PlayerController>();
    if (_isBroken || !IsAttackBreak || (liftable && liftable->IsLifted().Value())) return;
    if (layer != Layer::Player && layer != Layer::PlayerAttack && layer != Layer::AutoAttack) return;
    if (!party || party->IsRemote() || party->Pace().IsBraked()) return;
    Call<&PotTrap::OnHit>(net::To::All);
}

void PotTrap::OnHit()
{
    if (std::exchange(_isBroken, true)) return;
    Animator->SetTrigger("Break");
    EffectManager::Instance().PlayHitEffect(Place().WorldPosition() + Vector3(0, 0.5f, 0));
    RunCoordinator::Instance().PlaySFX("se_stage_gimic_floor_break");
    Timer(1).Subscribe([this](std::int64_t) { DestroySelf(); }).AddTo(this);
}

}
