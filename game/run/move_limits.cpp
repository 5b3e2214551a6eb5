#include "game/run/move_limits.h"

#include <algorithm>

#include "engine/animation/particle_system.h"
#include "engine/core/fields.h"
#include "engine/physics/body.h"
#include "game/player/dash_and_brake.h"
#include "game/player/player_controller.h"
#include "game/player/player_movement.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(MoveLimits, FrontLine, RearLine, MoveLimitEffect)

namespace {

constexpr float Beside = 0.5f;  // the party, beyond its line
constexpr float Height = 0.9f;

// In the middle of the four lanes.
Vector3 MiddleAt(float distance)
{
    const auto& stage = RunCoordinator::Instance().Stage();
    const float onCourse = std::max(0.0f, distance);
    return (stage.GetCoord(onCourse, Lane::FilterType::Player, 0) +
            stage.GetCoord(onCourse, Lane::FilterType::Player, 3)) /
           2;
}

}

void MoveLimits::OnStart()
{
    RunCoordinator::Instance()
        .OnComplete.Subscribe([this](Unit) { MoveLimitEffect->Self().SetActive(false); })
        .AddTo(this);
}

void MoveLimits::OnPhysicsStep()
{
    const auto& run = RunCoordinator::Instance();
    const auto mine = run.MyPlayer();
    if (!run.WasRunning.Value() || !mine || !run.PaceMakerManager().IsAllSpawned()) return;
    Vector3 front = MiddleAt(run.BasePosition() + run.MoveLimitForward());
    front.y = mine->Place().WorldPosition().y;
    FrontLine->MoveTo(front);
    RearLine->MoveTo(MiddleAt(run.BasePosition() - run.MoveLimitBackward()));
}

void MoveLimits::OnUpdate()
{
    const auto mine = RunCoordinator::Instance().MyPlayer();
    if (!mine || !mine->IsInitialized()) return;
    const auto limit = mine->Movement().MoveLimitState();
    const bool isFront = limit == MoveLimitedState::Front && mine->Pace().IsDashed();
    const bool isRear = limit == MoveLimitedState::Rear && mine->Pace().IsBraked();
    const auto line = isFront ? FrontLine : isRear ? RearLine : Ref<Body>();
    const bool isNew = line && line != _held;
    _held = line;
    if (!line) return;
    auto& effect = MoveLimitEffect->Self();
    if (isNew) effect.SetParent(&line->Self());
    const Vector3 party = mine->Place().WorldPosition();
    effect.place.SetWorldPosition(
        {party.x, party.y + Height, line->Place().WorldPosition().z + (isFront ? Beside : -Beside)});
    if (isNew) MoveLimitEffect->Restart();
}

}
