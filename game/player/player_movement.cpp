#include "game/player/player_movement.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "game/player/dash_and_brake.h"
#include "game/player/jump_curve_controller.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/layer.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"
#include "game/run/time_scaler.h"

// How a party gets on. What its box meets on the way stands in player_ground.cpp.

namespace Orvane {

FIELDS(PlayerMovement, BASE(PlayerPart), Rigidbody, Collider, JumpController, DashAndBrake, FollowRatio,
       LaneChangePower, RefusedPower, KnockbackForce, SkillMoveLerpTime)

namespace {

constexpr int Max_Jump_Count = 2;
constexpr float InterpolationPeriod = 0.1f;
constexpr float Underway = 3;
constexpr float CopyOffset = 0.00075f;  // copies lie behind the own party where both are at one place

}

// ---- Places ----

void PlayerMovement::PlaceAtStart(int laneIndex)
{
    _lane = std::make_unique<Orvane::LaneMovement>(Run().Stage(), Run().BasePosition(), Lane::FilterType::Player,
                                                   laneIndex);
    _currentLaneIndex = laneIndex;
    _defaultColliderCenter = Collider->center;
    ForceMoveTransform();
    _hasLeapt = true;
    Run()
        .Events.WarpEvent
        .Subscribe([this](float distance) {
            _lane->ForceMove(distance);
            ForceMoveTransform();
            _hasLeapt = true;
        })
        .AddTo(this);
}

void PlayerMovement::ForceMoveTransform()
{
    _targetCoord = _lane->CurrentCoord();
    _interpolateZ = _targetZ = _targetCoord.z;
    _actualPosition = _targetCoord;  // or the end of a skill would take it back
    Rigidbody->PlaceAt(_targetCoord);
}

void PlayerMovement::ReturnTo(float height)
{
    const Vector3 at = Place().WorldPosition();
    _velocity = {};
    _jumpCount = 0;
    _grounded.clear();
    Rigidbody->PlaceAt({at.x, height, at.z});
    SetUseGravity(false);
}

void PlayerMovement::SetColliderEnabled(bool isEnabled) { Collider->SetEnabled(isEnabled); }
bool PlayerMovement::IsOwnCollider(const Ref<engine::Collider>& collider) const { return collider == Collider; }

// ---- What it is told to do ----

void PlayerMovement::ChangeLane(LaneGroupAnchor::Direction direction)
{
    _behind = _lag;
    if (_lane->ChangeLane(direction)) {
        _velocity.x = (_lane->CurrentCoord().x - Place().WorldPosition().x) * LaneChangePower;
    } else {
        _velocity.x = direction == LaneGroupAnchor::Direction::Right ? RefusedPower : -RefusedPower;
    }
}

bool PlayerMovement::CanJump() const { return _jumpCount < Max_Jump_Count; }

bool PlayerMovement::Jump()
{
    if (!CanJump()) return false;
    ++_jumpCount;
    _behind = _lag;
    JumpController->OnJump();
    return true;
}

void PlayerMovement::KnockBack()
{
    _behind = _lag;
    JumpController->OnKnockback();
}

void PlayerMovement::SetUseGravity(bool useGravity)
{
    _useGravity = useGravity;
    JumpController->OnApplyCurveStateChanged(useGravity);
}

// ---- A step ----

void PlayerMovement::OnPhysicsStep()
{
    if (!_lane) return;
    if (std::exchange(_hasLeapt, false)) ForceMoveTransform();  // the course has followed by now
    if (!IsRemote()) Advance();
    if (!Player->IsRunning() || Player->IsAllowAnimationMove() || Run().IsStopMotion.Value()) return;

    _targetCoord = LaneTarget();
    // The course carries it; what is left is its own way.
    const Vector3 at = Place().WorldPosition();
    Move(at + Run().StageMovement().velocity * Time().delta);
    if (_behind <= 0) return;
    _behind -= Time().delta;
    Move(Place().WorldPosition());
}

void PlayerMovement::Move(const Vector3& from)
{
    const float step = Time().delta;
    JumpController->UpdateVelocity(step);
    _velocity.y = _useGravity ? JumpController->Velocity : 0;
    _velocity.x += FollowRatio * (_targetCoord.x - from.x - _velocity.x) * step;
    Vector3 to{from.x + _velocity.x * step, from.y + _velocity.y * step, _targetCoord.z};
    if (Player->IsUsingSkill()) {
        Rigidbody->MoveTo(Hover(to));
    } else if (MeetGround(from, to)) {
        Rigidbody->MoveTo(to);
    } else {
        Player->Hits().RunIntoWall(to);
    }
}

// Along the course, within the window around the pace maker.
void PlayerMovement::Advance()
{
    const auto& run = Run();
    if (!run.WasRunning.Value() || run.Events.ChangeRunPauseState.Value()) return;
    const float ahead = _lane->Position() - run.BasePosition();
    _lane->Update(Clamp(GetVelocity() * TimeScaler::RunDeltaTime(), -run.MoveLimitBackward() - ahead,
                        run.MoveLimitForward() - ahead));
    FollowLines();
}

float PlayerMovement::GetBaseSpeed() const
{
    return Player->Hits().IsKnockbacking() ? KnockbackForce.z : Run().BaseSpeed() + DashAndBrake->Power();
}

// Enemies and gates bar the way: it closes up to the nearer end of them, and steps back from one that it is in.
float PlayerMovement::GetVelocity() const
{
    const float position = _lane->Position();
    const IWall* first = nullptr;
    float head = 0, tail = 0;
    for (const auto* wall : Run().WallManager.Walls()) {
        if (wall->Type() == WallType::Player || !wall->IsActive()) continue;
        head = first ? std::max(head, wall->HeadPosition()) : wall->HeadPosition();
        tail = first ? std::min(tail, wall->TailPosition()) : wall->TailPosition();
        first = wall;
    }
    if (!first) return GetBaseSpeed();
    const float toHead = head - position, toTail = tail - position;
    return std::min(GetBaseSpeed(), std::abs(toHead) < std::abs(toTail) ? toHead : toTail);
}

void PlayerMovement::FollowLines()
{
    const auto& run = Run();
    const float ahead = _lane->Position() - run.BasePosition();
    _currentLineIndex = Clamp(static_cast<int>(std::floor((ahead + (ahead >= 0 ? 1.0f : -1.0f)) * 0.5f)), -1, 1);
    if (const auto* lane = _lane->CurrentLane()) _currentLaneIndex = lane->GetIndex(Lane::FilterType::Player);
    if (!DashAndBrake->IsDashed() && !DashAndBrake->IsBraked() && !Player->Hits().IsKnockbacking()) return;
    constexpr float nearly = 0.03f;
    _moveLimitState = -ahead > run.MoveLimitBackward() - nearly ? MoveLimitedState::Rear
                      : ahead > run.MoveLimitForward() - nearly ? MoveLimitedState::Front
                                                                : MoveLimitedState::None;
}

float PlayerMovement::Speed() const { return Rigidbody->velocity.z - Run().StageMovement().velocity.z; }

// ---- Copies ----

void PlayerMovement::OnNetplayStream(net::NetplayStream& stream)
{
    float position = _lane ? _lane->Position() : 0;
    float speed = Speed();
    auto lane = static_cast<std::int16_t>(_currentLaneIndex), line = static_cast<std::int16_t>(_currentLineIndex);
    stream.Exchange(position, speed, lane, line);
    if (stream.IsWriting() || !_lane) return;
    const auto& run = Run();
    // Whatever he says, he is near his pace maker, which is on its way to where he has seen it.
    const float pace = run.PaceMakerManager().PositionOf(View().Owner());
    _lane->ForceMove(
        Clamp(position, pace - run.MoveLimitBackward() - Underway, pace + run.MoveLimitForward() + Underway));
    if (lane != _currentLaneIndex) _lane->ForceChangeLane(lane);
    _currentLaneIndex = lane;
    _currentLineIndex = Clamp<int>(line, -1, 1);
    _interpolateZ = Place().WorldPosition().z;
    _targetZ = _lane->CurrentCoord().z + speed * stream.Lag();
    _elapsedTimeFromSynchronize = 0;
    _lag = stream.Lag();
}

// To the side a copy follows its lane by itself, as its owner does. Along the course it glides to where its owner must
// be by now, and on if it hears nothing more.
Vector3 PlayerMovement::LaneTarget()
{
    Vector3 target = _lane->CurrentCoord();
    if (!IsRemote()) return target;
    _elapsedTimeFromSynchronize += Time().delta;
    target.z = LerpUnclamped(_interpolateZ, _targetZ, _elapsedTimeFromSynchronize / InterpolationPeriod);
    const auto& run = Run();
    const auto limit = [&](float distance) {
        return run.Stage().GetCoord(std::max(distance, 0.0f), Lane::FilterType::Player, _currentLaneIndex).z;
    };
    target.z = Clamp(target.z, limit(run.BasePosition() - run.MoveLimitBackward()),
                     limit(run.BasePosition() + run.MoveLimitForward()));
    target.z += CopyOffset;
    return target;
}

}
