#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "game/motions/effect_manager.h"
#include "game/player/liftable.h"
#include "game/player/lifter.h"
#include "game/player/throw_target.h"
#include "game/run/field.h"
#include "game/run/objects/gimmick.h"
#include "game/run/objects/points.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

// A key lies on the way. Who carries it to its chest, or throws it there, opens it.

namespace Orvane {

class KeyObject final : public Gimmick {
private:
    void Initialize() override;
    void OnStart() override;

    Ref<WorldSprite> MeshRenderer;
    Ref<Entity> GroundEffect;
    Ref<Orvane::Liftable> Liftable;
};

class TreasureBoxTrap final : public Gimmick, public IThrowTarget {
public:
    bool CanPairing(const Liftable& liftable) const override { return bool(liftable.Get<KeyObject>()); }
    Transform& GetJointPoint() const override { return JointPoint->place; }
    float GetSpeed() const override { return 0; }

private:
    void Initialize() override;
    void OnTriggerStay(const Touch& touch) override;
    void OnUpdate() override;
    void Open();

    Ref<Orvane::Lifter> Lifter;  // holds the key, once it has caught it
    Ref<Entity> JointPoint;
    Ref<Animator> OpenAnimation;
    float ScoreTiming = 0.4f;  // seconds from the key's arrival
    Vector3 ScoreEffectOffset;
    float _pull = 0;  // how far the key has got into the lock
};

FIELDS(KeyObject, MeshRenderer, GroundEffect, Liftable)
FIELDS(TreasureBoxTrap, Lifter, JointPoint, OpenAnimation, ScoreTiming, ScoreEffectOffset)

// ---- The key ----

void KeyObject::Initialize()
{
    Gimmick::Initialize();
    Liftable->Initialize();
}

void KeyObject::OnStart()
{
    Liftable->IsDisplaying().Subscribe([this](bool isShown) { MeshRenderer->SetEnabled(isShown); }).AddTo(this);
    Liftable->OnArrivalAsObservable().Subscribe([this](Unit) { Liftable->Success(); }).AddTo(this);
    Liftable->OnGroundEnterAsObservable()
        .Subscribe([this](const Vector3& at) {
            Liftable->AllowThrow();
            if (GroundEffect) EffectManager::Instance().PlayEffect(at, GroundEffect, 2);
        })
        .AddTo(this);
}

// ---- The chest ----

void TreasureBoxTrap::Initialize()
{
    Gimmick::Initialize();
    Lifter->SetLiftable({});  // one that was opened is lent out again
    _pull = 0;
    Field::SetUpdateMode(Self(), Field::UpdateMode::Relative);
}

void TreasureBoxTrap::OnTriggerStay(const Touch& touch)
{
    if (IsRemote() || Lifter->IsLifted()) return;
    const auto key = touch.other->GetInParent<KeyObject>();
    const auto liftable = key ? key->Get<Liftable>() : Ref<Liftable>();
    if (liftable && !liftable->IsLifted().Value()) Lifter->Lift(*liftable);
}

void TreasureBoxTrap::OnUpdate()
{
    constexpr float pullTime = 0.5f;
    const auto key = Lifter->LiftedObject().Value();
    if (!key || _pull >= 1) return;
    _pull = std::min(1.0f, _pull + Time().delta / pullTime);
    key->Place().SetWorldPosition(Lerp(key->Place().WorldPosition(), JointPoint->place.WorldPosition(), _pull));
    if (_pull >= 1) Open();
}

void TreasureBoxTrap::Open()
{
    Lifter->LiftedObject().Value()->Self().SetActive(false);  // it has gone into the lock
    OpenAnimation->Play("Open");
    if (RunCoordinator::Instance().IsInGame()) {
        SoundPlayer::Instance().PlaySFX("se_stage_item_chest_get2", 1, 0.225f, 1, false);
    }
    Timer(ScoreTiming)
        .Subscribe([this](std::int64_t) { Score(Points::Lift, Place().WorldPosition() + ScoreEffectOffset); })
        .AddTo(this);
}

}
