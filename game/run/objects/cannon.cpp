#include <algorithm>

#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "engine/physics/body.h"
#include "engine/rx/time.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/effect_manager.h"
#include "game/player/liftable.h"
#include "game/player/lifter.h"
#include "game/player/throw_target.h"
#include "game/run/field.h"
#include "game/run/layer.h"
#include "game/run/objects/gimmick.h"
#include "game/run/run_coordinator.h"

// Who throws a ball into a cannon has it fired at the boss.

namespace Orvane {

class CannonballTrap final : public Gimmick {
public:
    void Shot(float speed);

private:
    void Initialize() override;
    void OnFixedUpdate() override;
    void OnTriggerEnter(const Touch& touch) override;

    float Share = 0.04f;  // of the boss's life that a hit costs
    bool _isShooting = false;
    float _speed = 0;
};

class CannonTrap final : public Gimmick, public IThrowTarget {
public:
    bool CanPairing(const Liftable& liftable) const override { return bool(liftable.Get<CannonballTrap>()); }
    Transform& GetJointPoint() const override { return Place(); }
    float GetSpeed() const override { return 0; }

    void Shot(float speed);  // to all members

private:
    void Initialize() override;
    void OnTriggerStay(const Touch& touch) override;
    void OnFixedUpdate() override;
    void OnNetplayStream(net::NetplayStream& stream) override;
    void Aim(const Vector3& way);

    Ref<Orvane::Lifter> Lifter;
    float Speed = 30;
    float Angle = 0.99f;  // cosine between barrel and target from which it fires
    float SwingSpeed = 4;
    float _pull = 0;         // how far the ball has got into the barrel
    bool _hasFired = false;  // the call for it is on its way
};

FIELDS(CannonballTrap, Share)
FIELDS(CannonTrap, Lifter, Speed, Angle, SwingSpeed)
CALLS(Owner, CannonTrap, Shot)

namespace {

Ref<EnemyController> Boss()
{
    const auto boss = EnemyManager::Instance().Target.Value();
    return boss && !boss->IsDead() ? boss : Ref<EnemyController>();
}

}

// ---- The ball ----

void CannonballTrap::Initialize()
{
    Gimmick::Initialize();
    Get<Liftable>()->Initialize();
    Get<ThrowBehavior>()->SetEnabled(true);
    _isShooting = false;
}

void CannonballTrap::Shot(float speed)
{
    Get<ThrowBehavior>()->SetEnabled(false);  // it flies by itself from now on
    _isShooting = true;
    _speed = speed;
}

void CannonballTrap::OnFixedUpdate()
{
    if (!_isShooting) return;
    const auto boss = Boss();
    if (!boss) return DestroySelf();
    const Vector3 at = Place().WorldPosition(), way = boss->Place().WorldPosition() - at;
    const float step = _speed * Time().delta, length = way.Length();
    Get<Body>()->MoveTo(length <= step ? at + way : at + way * (step / length));
}

void CannonballTrap::OnTriggerEnter(const Touch& touch)
{
    if (!_isShooting || touch.other->Self().layer != Layer::Enemy) return;
    const auto enemy = touch.other->GetInParent<EnemyController>();
    EffectManager::Instance().PlayCriticalHitEffect(Place().WorldPosition());
    if (!RunCoordinator::Instance().Netplay().IsHost()) return;
    if (enemy) enemy->ForceDamage(ToInt32(static_cast<float>(enemy->GetMaxHP()) * Share));
    View().Destroy();
}

// ---- The cannon ----

void CannonTrap::Initialize()
{
    Gimmick::Initialize();
    Field::SetUpdateMode(Self(), Field::UpdateMode::Relative);
}

void CannonTrap::OnTriggerStay(const Touch& touch)
{
    if (IsRemote() || Lifter->IsLifted()) return;
    const auto ball = touch.other->GetInParent<CannonballTrap>();
    const auto liftable = ball ? ball->Get<Liftable>() : Ref<Liftable>();
    if (liftable && !liftable->IsLifted().Value()) Lifter->Lift(*liftable);
}

void CannonTrap::OnFixedUpdate()
{
    constexpr float pullTime = 0.5f;
    const auto ball = Lifter->LiftedObject().Value();
    if (!ball) {
        _pull = 0;
        _hasFired = false;
        return;
    }
    _pull = std::min(1.0f, _pull + Time().delta / pullTime);
    ball->Place().SetWorldPosition(Lerp(ball->Place().WorldPosition(), Place().WorldPosition(), _pull));
    const auto boss = Boss();
    if (_pull >= 1 && boss && !IsRemote() && !_hasFired) Aim(boss->Place().WorldPosition() - Place().WorldPosition());
}

void CannonTrap::Aim(const Vector3& way)
{
    auto& place = Place();
    const auto wanted = Quaternion::FromTo(place.Forward(), way) * place.WorldRotation();
    place.SetWorldRotation(Slerp(place.WorldRotation(), wanted, SwingSpeed * Time().delta));
    if (Dot(place.Forward(), way.Normalized()) <= Angle) return;
    _hasFired = true;
    Call<&CannonTrap::Shot>(net::To::AllInTurn, Speed);
}

void CannonTrap::Shot(float speed)
{
    const auto held = Lifter->LiftedObject().Value();
    const auto ball = held ? held->Get<CannonballTrap>() : Ref<CannonballTrap>();
    if (!ball) return;
    Lifter->SetLiftable({});
    ball->Shot(std::clamp(speed, 1.0f, 100.0f));
    RunCoordinator::Instance().PlaySFX("se_enemy_trapper_shot_magic_bullet");
}

void CannonTrap::OnNetplayStream(net::NetplayStream& stream)
{
    auto rotation = Place().WorldRotation();
    stream.Exchange(rotation);
    if (!stream.IsWriting()) Place().SetWorldRotation(rotation);
}

}
