/*
 * Moves attacks that fly, and sets up what stays on the ground. The straight shot flies to its
 * target each physics step and is destroyed on arrival; the waiting kind builds on it, but holds
 * that flight back until its Go flow has run through its delay and raised the flying flag. The arc
 * shot keeps its ends relative to the moving stage, and on landing may leave an object that hurts
 * for a time. Each kind has to be initialized before it can move sensibly.
 */
#include "game/enemies/attacks/flying_attack.h"

#include <utility>

#include "engine/core/numbers.h"
#include "engine/physics/body.h"
#include "engine/rx/time.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/enemies/attacks/marked_attack.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

namespace {

constexpr float Hop_Time = 0.3f;

}

FIELDS(ShotAttackObject, BASE(EnemyAttackable), Rigidbody)
FIELDS(StayAndGoAttackObject, BASE(ShotAttackObject), GoSFXParam, SpawnEffect, LaunchEffect, ShownBody, Perch, Still,
       Restless, Way, StartShowTime)
FIELDS(SpawnAttackObject, BASE(EnemyAttackable))
FIELDS(SpawnAttackObject::SpawnAttackParam, HitTime, ObjectTime)
FIELDS(ParabolaShotAttackObject, BASE(EnemyAttackable), Rigidbody, Collider, Height, Range, PondObject,
       SpawnAttackParam)

// ---- Straight on ----

void ShotAttackObject::Initialize(const Vector3& target, const Vector3& spawn, float speed)
{
    _targetPosition = target;
    _speed = speed;
    Rigidbody->PlaceAt(spawn);
    PlaySFX(SpawnSFXParam, life);
}

void ShotAttackObject::MoveAside(const Vector3& way)
{
    // The target shifts sideways by the same amount, so the later flight stays parallel to the
    // lane. Its height is left alone, since a hop comes down again.
    _targetPosition.x += way.x;
    Rigidbody->PlaceAt(Place().WorldPosition() + way);
}

void ShotAttackObject::OnPhysicsStep()
{
    if (FlyTowards(*Rigidbody, _targetPosition, _speed)) Destroy();
}

void StayAndGoAttackObject::Initialize(const Vector3& spawn, const Vector3& target, float speed, float delay)
{
    ShotAttackObject::Initialize(target, spawn, speed);
    _delay = delay;
    if (SpawnEffect) SpawnEffect->SetActive(true);
    Timer(StartShowTime)
        .Subscribe([this](std::int64_t) {
            if (SpawnEffect) SpawnEffect->SetActive(false);
            if (ShownBody) ShownBody->SetActive(true);
        })
        .AddTo(this);
}

// If whoever sends it off is interrupted, it doesn't hang there for ever.
Flow<Unit> StayAndGoAttackObject::Go()
{
    // Runs however the flow ends. After a full run the flag is already up and the object stays; if
    // the flow is dropped while waiting, the object goes with it.
    const Scoped end(Subscription::Of([this] {
        if (!_isFlying) Destroy();
    }));
    constexpr float warned = 0.6f;
    // Both waits add up to the delay: 2 s gives 1.4 and then 0.6 with the way marked, while 0.4 s
    // gives 0 and then 0.4.
    co_await Timer(std::max(0.0f, _delay - warned));
    if (Way) Way->Self().SetActive(true);
    if (Still) Still->SetActive(false);
    if (Restless) Restless->SetActive(true);
    co_await Timer(std::min(_delay, warned));
    PlaySFX(GoSFXParam, life);
    if (Perch) Perch->SetActive(false);
    if (LaunchEffect) LaunchEffect->SetActive(true);
    // Raised before the flow ends, or the guard above would destroy what has just been sent off.
    _isFlying = true;
}

void StayAndGoAttackObject::Hop(float aside)
{
    _hopping = Hop_Time;
    _aside = aside;
    PlaySFX(GoSFXParam, life);
}

void StayAndGoAttackObject::OnPhysicsStep()
{
    if (_hopping > 0) {
        const float step = std::min(_hopping, physicsStep), height = 0.9f;
        // A parabola over the time left: 0 at both ends and 0.9 halfway, at 0.15 s. Each step adds
        // just the difference, and the last is cut to what is left, so the rises and falls cancel
        // out and the sideways parts add up to _aside.
        const auto up = [&](float left) { return height * 4 * left * (Hop_Time - left) / (Hop_Time * Hop_Time); };
        MoveAside({_aside * step / Hop_Time, up(_hopping - step) - up(_hopping), 0});
        _hopping -= step;
    }
    if (Perch && _sinking != 0) {
        constexpr float speed = 1.2f;
        const float left = MoveTowards(_sinking, 0.0f, speed * physicsStep);
        // Lowers the perch by what this step took off the rest: a way of 0.6 is done after half a
        // second.
        Perch->place.position.y += left - std::exchange(_sinking, left);
    }
    if (_isFlying) ShotAttackObject::OnPhysicsStep();
    if (!Way) return;
    constexpr float before = 0.6f, length = 17.4f;
    // The mark follows it each step, from 0.6 to 18 before it.
    const Vector3 middle = Place().WorldPosition() - Vector3::Forward * (before + length / 2);
    Mark(*Way, {middle, LaneWidth, length});
}

// ---- On the ground ----

void SpawnAttackObject::Initialize(const SpawnAttackParam& param)
{
    Self().SetParent(&RunCoordinator::Instance().StageRoot());
    PlaySFX(SpawnSFXParam, life);
    // The collider goes off at HitTime while the object stays to be seen until ObjectTime. Tying
    // the timer to the object keeps it from firing on one that is gone.
    Timer(param.HitTime).Subscribe([this](std::int64_t) { Get<engine::Collider>()->SetEnabled(false); }).AddTo(this);
    Destroy(param.ObjectTime);
}

// ---- In an arc ----

void ParabolaShotAttackObject::Initialize(EnemyController& attacker, const Models::SkillData& skill,
                                          const Vector3& spawn, float flightTime)
{
    _attacker = &attacker;
    _skill = skill;
    _flightTime = flightTime;
    Rigidbody->PlaceAt(spawn);
    Vector3 goal = spawn - Vector3(0, 0, Range);
    const auto ground = FindGround(*Collider, goal);
    _hasGround = ground.has_value();
    // Without ground it aims 10 lower and drops out of sight; Land then leaves nothing behind.
    goal.y = ground ? ground->point.y : goal.y - 10;
    const Vector3 stage = RunCoordinator::Instance().StageRoot().place.WorldPosition();
    _startPoint = spawn - stage;
    _goalPoint = goal - stage;
    PlaySFX(SpawnSFXParam, life);
}

void ParabolaShotAttackObject::OnPhysicsStep()
{
    const Vector3 stage = RunCoordinator::Instance().StageRoot().place.WorldPosition();
    const Vector3 from = _startPoint + stage, to = _goalPoint + stage;
    // The control point isn't reached: between ends of equal height the curve rises half as far. A
    // Height of 1 puts the point 2 above, and the arc peaks 1 above.
    const Vector3 top(from.x, from.y + 1 + Height, (from.z + to.z) / 2);
    // The rate is taken before time advances, so the first step is at the start and landing comes
    // after the move to the goal. Without a flight time it lands in its first step.
    const float rate = _flightTime > 0 ? Clamp01(_elapsedTime / _flightTime) : 1;
    Rigidbody->MoveTo(Bezier(from, top, to, rate));
    _elapsedTime += Time().delta;
    if (rate >= 1) Land();
}

void ParabolaShotAttackObject::Land()
{
    if (_hasGround && _attacker && PondObject) {
        auto& pond = SpawnAttack<SpawnAttackObject>(PondObject, _skill, *_attacker);
        pond.Place().SetWorldPosition(Place().WorldPosition());
        pond.Initialize(SpawnAttackParam);
    }
    Destroy();
}

}
