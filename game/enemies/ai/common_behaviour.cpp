/*
 * Moves an enemy one physics step at a time. The way along the lane comes first, then a target is
 * put together from the lane's coordinates and the fall speed, the ground corrects its height, and
 * the body is sent there. On a copy, the owner's stream sets a gap that the following steps work
 * off as additional way.
 */
#include "game/enemies/ai/common_behaviour.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/physics/physics.h"
#include "engine/rx/time.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_controller.h"
#include "game/run/layer.h"

namespace Orvane {

FIELDS(CommonBehaviour, Rigidbody, Collider, Speed, LaneChangePower, _isHarmfulGimmick)

namespace {

constexpr float InterpolationPeriod = 0.2f;  // in which a copy makes up for what it is off
constexpr float Lost_Distance = 3;           // beyond which it leaps
constexpr float Foot_Height = 0.01f;         // above the ground, so that a cast meets it
constexpr float Step_Height = 0.3f;          // down, what feet follow
constexpr float Climb_Height = 1;            // up

}

void CommonBehaviour::Initialize(Orvane::EnemyController& controller)
{
    _enemyController = &controller;
    // Without this the current speed would stay 0, as Speed is only taken over here.
    Resume();
}

EnemyController& CommonBehaviour::EnemyController() const { return *_enemyController; }
Models::Attributes CommonBehaviour::GetAttribute() const { return EnemyController().Emy()->Attributes; }
LaneMovement* CommonBehaviour::LaneMovement() const { return EnemyController().LaneMovement(); }
void CommonBehaviour::EnableCollider() const { Collider->SetEnabled(true); }
void CommonBehaviour::DisableCollider() const { Collider->SetEnabled(false); }

void CommonBehaviour::ChangeLane(LaneGroupAnchor::Direction direction)
{
    if (auto* movement = LaneMovement()) movement->ChangeLane(direction);
}

// ---- A step ----

void CommonBehaviour::OnUpdatePosition()
{
    const float delta = Time().delta;
    const bool isOnLane = LaneMovement();
    // Off the lanes only gravity moves it, and then x and z stay as they are.
    if (!isOnLane && !Rigidbody->useGravity) return;
    // Must come before the target is made, which reads the lane's new coordinates.
    if (isOnLane) UpdatePosition();

    Vector3 target = Place().WorldPosition();
    if (isOnLane) {
        const float speedX = GetSpeedX();
        target.x += speedX * delta;
        target.z = GetCurrentCoord().z;
    }
    target.y += GetSpeedY() * delta;
    FindGround(target);
    Rigidbody->MoveTo(target);
}

void CommonBehaviour::UpdatePosition()
{
    const float delta = Time().delta;
    float way = GetTraverseSpeed() * delta;
    if (_gap != 0) {
        const float before = _gap;
        // With a gap of 1, a gap speed of 5 and a step of 0.02 s, the gap falls to 0.9 and 0.1 is
        // added to the way. A negative gap shortens the way instead.
        _gap = MoveTowards(_gap, 0, _gapSpeed * delta);
        way += before - _gap;
    }
    LaneMovement()->Update(way);
}

// Slows down as it gets near: 2 units off at a power of 10 gives 20 a second, so a step of 0.02 s
// makes 0.4 and leaves 1.6. Power times step must stay below 1, or it would go past its lane.
float CommonBehaviour::GetSpeedX() const { return LaneChangePower * (GetCurrentCoord().x - Place().WorldPosition().x); }

Vector3 CommonBehaviour::GetCurrentCoord() const
{
    const auto* movement = LaneMovement();
    return movement ? movement->CurrentCoord() : Place().WorldPosition();
}

// Who rises doesn't look for it. Who stands follows it up and down; who falls finds it within his step. Ground that he
// is in already is a wall to him.
void CommonBehaviour::FindGround(Vector3& target)
{
    const float speed = GetSpeedY(), delta = Time().delta;
    // The target has already been lowered by this step's fall, so the cast starts higher by as
    // much. At a speed of -5 and a step of 0.02 s that is 0.3 + 0.1 = 0.4, which is 0.3 above
    // where he was.
    const float above = _isGrounded ? Climb_Height : Step_Height - speed * delta;
    const float below = _isGrounded ? Step_Height : 0;
    const auto hits = speed > 0 ? std::vector<Physics::Hit>()
                                : Physics::Instance().Cast(Collider->PoseAt(target + Vector3::Up * above), -Vector3::Up,
                                                           above + below, LayerBit(Layer::Ground));
    const auto ground = std::ranges::find_if(hits, [](const auto& hit) { return hit.distance > 0; });
    _isGrounded = ground != hits.end();
    if (!_isGrounded) {
        _fallSpeed += Physics::Instance().gravity.y * delta;
        return;
    }
    // From the start of the cast down to the contact: 0.4 above and a distance of 0.35 lift the
    // target by 0.05, plus the foot height.
    target.y += above - ground->distance + Foot_Height;
    // Reached in each step that finds ground, so OnLanded is called again and again while he
    // stands, not just on touching down.
    _fallSpeed = 0;
    OnLanded();
}

// ---- Copies ----

void CommonBehaviour::OnNetplayStream(net::NetplayStream& stream)
{
    auto* movement = IsInitialize() ? LaneMovement() : nullptr;
    float distance = movement ? movement->Position() : 0, speed = movement ? GetTraverseSpeed() : 0;
    // Both values are exchanged even without a lane, so that reader and writer stay in step; such
    // a reader then drops them.
    stream.Exchange(distance, speed);
    if (stream.IsWriting() || !movement) return;
    // An owner at 100 with speed 8 and a lag of 0.1 s should be at 100.8 by now; a copy at 99.8
    // has a gap of 1 and closes it at 5 a second. The new gap replaces what was left of the old
    // one.
    _gap = distance + speed * stream.Lag() - movement->Position();
    _gapSpeed = std::abs(_gap) / InterpolationPeriod;
    if (std::abs(_gap) < Lost_Distance) return;
    // Takes the whole gap at once and clears it, else UpdatePosition would add it a second time.
    movement->Update(std::exchange(_gap, 0));
}

}
