#include "game/player/party_lifter.h"

#include <algorithm>

#include "engine/physics/physics.h"
#include "engine/rx/time.h"
#include "game/combat/state_manager.h"
#include "game/player/character.h"
#include "game/player/hindrances.h"
#include "game/player/liftable.h"
#include "game/player/lifter.h"
#include "game/player/player_circle.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "game/player/throw_target.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PartyLifter, BASE(PlayerPart), Lifter, Collider, ThrowPointMarker, ThrowSpeed, ThrowDistance, ExtentX, ExtentY,
       AutoThrowDistance, ReliftInterval)
CALLS(Owner, PartyLifter, PlayThrow)

namespace {

constexpr float PullTime = 0.5f;    // seconds until what is lifted has come to its place
constexpr float AnswerTime = 0.3f;  // in which all members have heard of a wish
constexpr double ThrowRest = 0.5;   // between two words to throw

Vector3 OnCourse(const Vector3& point) { return point - RunCoordinator::Instance().StageRoot().place.WorldPosition(); }

}

void PartyLifter::Begin()
{
    Lifter->LiftedObject()
        .Subscribe([this](const Ref<Liftable>& held) {
            if (held) Run().PlaySFX("se_character_common_action_item_lift_up");
            Player->SetMotionVariable("is_lift", bool(held));
            _pull = 0;
            _isAiming = bool(held);
            _throw = {};
        })
        .AddTo(this);
    ThrowPointMarker->Get<PlayerCircle>()->SetCircleColorFromPlayerIndex(Player->MemberIndex());
    if (IsRemote()) return;
    Run()
        .Events.ActivateThrowEvent
        .Filter([this](Unit) { return IsLifted() && !IsHindered(&Hindrance::Arms) && Player->CanControl(); })
        .ThrottleFirst(ThrowRest)
        .Subscribe([this](Unit) { Throw(); })
        .AddTo(this);
}

bool PartyLifter::IsLifted() const { return Lifter->IsLifted(); }

void PartyLifter::Drop()
{
    Run().PlaySFX("se_stage_item_drop");
    _untilRelift = ReliftInterval;
    const auto held = Lifter->LiftedObject().Value();
    if (held && !IsRemote()) Lifter->Throw({OnCourse(held->Place().WorldPosition()), 1});
}

void PartyLifter::LifterDisable()
{
    if (const auto held = Lifter->LiftedObject().Value()) held->Self().SetActive(false);
}

void PartyLifter::OnPhysicsStep()
{
    if (!Player->IsInitialized()) return;
    _untilRelift -= Time().delta;
    const auto held = Lifter->LiftedObject().Value();
    if (held) Carry(*held);
    if (!IsRemote()) {
        if (!held && CanLift()) LiftNearest();
        ThrowPointMarker->Self().SetActive(held && _isAiming);
        if (held && _isAiming) UpdateThrowGuide(*held);
    }
    _liftableList.clear();
}

// ---- Lifting ----

// Told after each step, for the next one.
void PartyLifter::OnTriggerStay(const Touch& touch)
{
    if (IsRemote() || touch.other->Self().tag != "Liftable" || !Player->Movement().IsOwnCollider(touch.own)) return;
    const auto inside = touch.other->Self().GetInChildren<Liftable>();
    const auto liftable = inside ? inside : touch.other->GetInParent<Liftable>();
    if (liftable && !liftable->IsLifted().Value()) _liftableList.push_back(liftable);
}

bool PartyLifter::CanLift() const
{
    return _untilRelift <= 0 && !Player->IsInvincible() && !Player->IsUsingSkill() && !IsHindered(&Hindrance::Arms) &&
           !Player->GetStateManager().IsLiftLock(*Player->CurrentStatus().Value());
}

void PartyLifter::LiftNearest()
{
    const auto nearest = TryGetNearLiftable();
    if (!nearest) return;
    _untilRelift = AnswerTime;
    Lifter->Lift(*nearest);
}

Ref<Liftable> PartyLifter::TryGetNearLiftable() const
{
    Ref<Liftable> nearest;
    const auto away = [this](const auto& one) {
        return Distance(one->Place().WorldPosition(), Place().WorldPosition());
    };
    for (const auto& one : _liftableList) {
        if (one && (!nearest || away(one) < away(nearest))) nearest = one;
    }
    return nearest;
}

// It is pulled to its place, and then held there; to another leader's as well.
void PartyLifter::Carry(Liftable& held)
{
    const auto& joint = Player->CurrentCharacter().LiftJoint();
    if (joint != _joint) _pull = 0;
    _joint = joint;
    if (!joint) return;
    _pull = std::min(_pull + Time().delta / PullTime, 1.0f);
    held.Get<Body>()->MoveTo(Lerp(held.Place().WorldPosition(), joint->place.WorldPosition(), _pull));
}

// ---- Throwing ----

void PartyLifter::UpdateThrowGuide(const Liftable& held)
{
    const auto target = FindThrowTarget(held);
    const Vector3 aim =
        target ? target->GetJointPoint().WorldPosition() : Place().WorldPosition() + Vector3::Forward * ThrowDistance;
    const auto point = target ? aim : GroundBelow(aim, held);
    _throw = {OnCourse(point.value_or(aim)), ThrowSpeed, target ? target->GetSpeed() : 0, bool(target)};
    ThrowPointMarker->Self().SetActive(point.has_value());
    if (point) ThrowPointMarker->MoveTo(*point - Vector3::Up * (Collider->size.y / 2 - 0.01f));
    const bool isNear = aim.z - held.Place().WorldPosition().z <= ThrowDistance * AutoThrowDistance;
    if (isNear && !IsHindered(&Hindrance::Arms)) Throw();
}

Ref<IThrowTarget> PartyLifter::FindThrowTarget(const Liftable& held) const
{
    const Vector3 half = Vector3{ExtentX, ExtentY, ThrowDistance} / 2;
    const auto ahead = Shape::Of(Place().WorldPosition() + Vector3::Forward * half.z, half);
    for (const auto& collider : Physics::Instance().Overlap(ahead, ~0u)) {
        if (collider->Self().tag != "SetLiftable") continue;
        const auto target = collider->GetInParent<IThrowTarget>();
        if (target && target->CanPairing(held)) return target;
    }
    return {};
}

// Where the thing would come to lie.
std::optional<Vector3> PartyLifter::GroundBelow(const Vector3& aim, const Liftable& held) const
{
    const auto thing = held.Get<BoxCollider>();
    const float height = thing->Bounds().size.z / 2 + 10;
    const auto from =
        Shape::Of(aim + thing->center + Vector3::Up * height, Collider->size / 2, Place().WorldRotation());
    const auto ground = Physics::Instance().Cast(from, -Vector3::Up, height * 2, LayerBit(Layer::Ground));
    if (ground.empty()) return std::nullopt;
    return from.center - Vector3::Up * ground.front().distance;
}

void PartyLifter::Throw()
{
    if (_throw.Speed <= 0) return;                 // it has only just been lifted
    if (!std::exchange(_isAiming, false)) return;  // it is on its way, as soon as all have heard of it
    Run().PlaySFX("se_character_common_action_item_throw");
    Call<&PartyLifter::PlayThrow>(net::To::All);
    Lifter->Throw(_throw);
    _untilRelift = ReliftInterval;
}

void PartyLifter::PlayThrow() { Player->PlayAction("throw"); }

}
