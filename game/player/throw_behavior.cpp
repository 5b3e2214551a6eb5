/*
 * Moves a thing that falls or is thrown, one physics step at a time. Throw lays a curve through
 * three points counted from the stage's root. Each step then takes its way from Fly or from plain
 * gravity, and MeetGround cuts that way short where it hits ground. StandOn compares the ground
 * touched now with that of the step before, tells the listeners, and ends the flight on new
 * ground.
 */
#include "game/player/throw_behavior.h"

#include <algorithm>

#include "engine/physics/physics.h"
#include "engine/rx/time.h"
#include "game/run/layer.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(ThrowBehavior, Collider, Rigidbody)

namespace {

constexpr float Gap = 0.01f;  // between a thing and the ground it lies on

Vector3 StageRoot() { return RunCoordinator::Instance().StageRoot().place.WorldPosition(); }

}

void ThrowBehavior::Throw(const ThrowInformation& info)
{
    const Vector3 start = Place().WorldPosition() - StageRoot();
    const float distance = info.TargetPoint.z - start.z;
    _isThrowing = false;  // it may have been caught in flight
    if (distance <= 0 || info.Speed <= 0) return;
    _throw = info;
    _startPoint = start;
    _throwDistance = distance;
    // The bend lies over the goal by gravity times distance / Speed. With distance 10, speed 10
    // and gravity 10 downward it is 10 higher, and halfway the curve is lifted by a quarter of
    // that, 2.5.
    _bendPoint = info.TargetPoint - Physics::Instance().gravity * (distance / info.Speed);
    _isThrowing = true;
}

void ThrowBehavior::OnPhysicsStep()
{
    const auto& run = RunCoordinator::Instance();
    if (!run.WasRunning.Value()) return;
    const Vector3 here = Place().WorldPosition() + CarriedAlong(run);
    if (!_isAllowSimulate) return Rigidbody->MoveTo(here);
    // Without a throw it sinks evenly, as no speed is kept from one step to the next.
    const Vector3 way = _isThrowing ? Fly(here) - here : Physics::Instance().gravity * Time().delta;
    Rigidbody->MoveTo(MeetGround(here, way));
}

// What lies below the stage's root has moved with it already.
Vector3 ThrowBehavior::CarriedAlong(const RunCoordinator& run) const
{
    for (const auto* above = Self().Parent(); above; above = above->Parent()) {
        if (above == &run.StageRoot()) return {};
    }
    return run.PaceMakerManager().Movement();
}

// It gets on evenly along the course, while an arc lifts it and leads it aside.
Vector3 ThrowBehavior::Fly(const Vector3& from)
{
    const Vector3 goneOn = Vector3::Forward * (_throw.TargetMoveSpeed * Time().delta);
    for (auto* point : {&_startPoint, &_bendPoint, &_throw.TargetPoint}) *point += goneOn;
    const Vector3 root = StageRoot(), start = _startPoint + root, bend = _bendPoint + root,
                  goal = _throw.TargetPoint + root;
    const auto shareAt = [&](float z) { return 1 - (goal.z - z) / _throwDistance; };
    const float before = shareAt(from.z), share = shareAt(from.z + _throw.Speed * Time().delta);
    // The signs differ just in the step that passes the goal, say from 0.98 to 1.03, so arrival
    // isn't told again while it flies on beyond.
    if ((before - 1) * (share - 1) < 0 && _throw.IsLockOn) _onArrival.OnNext();
    return LerpUnclamped(start + (bend - start) * share, start + (goal - start) * share, share);
}

Vector3 ThrowBehavior::MeetGround(const Vector3& from, const Vector3& way)
{
    const float length = way.Length();
    if (length < 1e-5f) return from;
    const Vector3 direction = way / length, start = from - direction * Gap;
    const auto hits =
        Physics::Instance().Cast(Collider->PoseAt(start), direction, length + Gap, LayerBit(Layer::Ground));
    if (hits.empty()) {
        _grounded.clear();  // it has left all of it at once, which nobody is told
        return from + way;
    }
    // The cast began Gap behind, so ground 0.05 ahead is met at 0.06 and the thing moves 0.04. The
    // nearest hit has to come first.
    const Vector3 rest = start + direction * (hits.front().distance - Gap);
    std::vector<Ref<engine::Collider>> ground;
    for (const auto& hit : hits) ground.push_back(hit.collider);
    StandOn(std::move(ground), rest);
    return rest;
}

void ThrowBehavior::StandOn(std::vector<Ref<engine::Collider>> ground, const Vector3& at)
{
    const auto before = std::exchange(_grounded, std::move(ground));
    const auto isIn = [](const auto& all, const auto& one) { return std::ranges::find(all, one) != all.end(); };
    for (const auto& one : before) {
        if (!isIn(_grounded, one)) _onGroundExit.OnNext(at);
    }
    // Goes through a copy, so the loop holds even if a listener brings about a change of
    // _grounded.
    for (const auto& one : std::vector(_grounded)) {
        if (isIn(before, one)) {
            _onGroundStay.OnNext(at);
        } else {
            // Ground it stood on already doesn't end a throw.
            _isThrowing = false;
            _onGroundEnter.OnNext(at);
        }
    }
}

}
