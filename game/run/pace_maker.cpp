#include "game/run/pace_maker.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/net/room_client.h"
#include "engine/physics/physics.h"
#include "game/ingame/time_scaler.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PaceMaker)
FIELDS(PaceMakerManager)

namespace {

constexpr float Interpolation_Period = 0.1f;
constexpr float Min_Warp_Distance = 20;
constexpr float HomeStart = 20;  // where a stroll that is no quest begins
constexpr float Fastest = 15;    // units a second; nothing in a run is faster

}

// ---- One of them ----

void PaceMaker::OnNetplayInstantiate(const net::Sender&) { RunCoordinator::Instance().PaceMakerManager().Join(*this); }

void PaceMaker::Initialize(const Stage& stage)
{
    _baseProgress = std::make_unique<StageProgress>(stage, RunCoordinator::Instance().IsInGame() ? 0.0f : HomeStart);
    if (!IsRemote()) _deadReckoningedPosition = BasePosition();
}

float PaceMaker::GetVelocity() const
{
    const auto& run = RunCoordinator::Instance();
    const auto* wall = run.WallManager.Nearest();
    if (!wall) return run.BaseSpeed();
    return std::min(run.BaseSpeed(), wall->TailPosition() - (BasePosition() + run.MoveLimitForward()));
}

void PaceMaker::UpdateProgress(float speed)
{
    if (!_baseProgress || !RunCoordinator::Instance().WasRunning.Value()) return;
    if (IsRemote()) {
        _elapsedTime += Time().delta;
        const float told = Lerp(_interpolatePosition, _targetPosition, _elapsedTime / Interpolation_Period);
        const float before = std::max(_deadReckoningedPosition, RunCoordinator::Instance().BasePosition());
        _deadReckoningedPosition = std::min(told, before + Fastest * Time().delta);
        return;
    }
    _cachedVelocity = GetVelocity();
    _baseProgress->Update(_cachedVelocity * speed * Time().delta);
    _deadReckoningedPosition = BasePosition();
}

Vector3 PaceMaker::BaseCoord() const
{
    const auto* group = _baseProgress->TraversingLaneGroup();
    return group ? group->BaseLane().GetCoordFromT(_baseProgress->LaneValue()) : Vector3();
}

void PaceMaker::OnNetplayStream(net::NetplayStream& stream)
{
    // Before it is ready there is nothing to tell, yet the message has its length.
    std::int32_t waits = -1;
    float none = 0;
    if (_baseProgress) {
        _baseProgress->Exchange(stream);
    } else {
        stream.Exchange(waits, none);
    }
    stream.Exchange(_cachedVelocity);
    if (stream.IsWriting()) return;
    _interpolatePosition = _deadReckoningedPosition;
    _targetPosition = BasePosition() + stream.Lag() * Clamp(_cachedVelocity, 0.0f, Fastest);
    _elapsedTime = 0;
}

// ---- All of them ----

void PaceMakerManager::Join(PaceMaker& paceMaker)
{
    const auto& netplay = RunCoordinator::Instance().Netplay();
    if (netplay.Room() && IsSpawned(paceMaker.View().Owner())) throw InvalidOperationException("he has a pace maker");
    paceMaker.Self().SetParent(&Self());
    _paceMakers.push_back(&paceMaker);
    if (_stage) paceMaker.Initialize(*_stage);
}

void PaceMakerManager::Initialize(const Stage& stage)
{
    _stage = &stage;
    for (const auto& one : _paceMakers) {
        if (one) one->Initialize(stage);
    }
}

Ref<PaceMaker> PaceMakerManager::MyPaceMaker() const
{
    const auto mine = std::ranges::find_if(_paceMakers, [](const auto& one) { return one && !one->IsRemote(); });
    return mine == _paceMakers.end() ? Ref<PaceMaker>() : *mine;
}

Ref<PaceMaker> PaceMakerManager::Of(std::int32_t member) const
{
    const auto his =
        std::ranges::find_if(_paceMakers, [&](const auto& one) { return one && one->View().Owner() == member; });
    return his == _paceMakers.end() ? Ref<PaceMaker>() : *his;
}

bool PaceMakerManager::IsSpawned(std::int32_t member) const { return bool(Of(member)); }

bool PaceMakerManager::IsAllSpawned() const
{
    const auto* client = RunCoordinator::Instance().Netplay().Room();
    const auto room = client ? client->CurrentRoom() : nullptr;  // who has left it runs on alone
    if (!room) return !_paceMakers.empty();
    return std::ranges::all_of(room->Players, [this](const auto& player) { return IsSpawned(player->Number); });
}

float PaceMakerManager::PositionOf(std::int32_t member) const
{
    const auto his = Of(member), known = his ? his : MyPaceMaker();
    return known ? known->DeadReckoningedPosition() : 0;
}

float PaceMakerManager::ForwardLimitPosition() const
{
    const auto mine = MyPaceMaker();
    return (mine ? mine->DeadReckoningedPosition() : 0) + RunCoordinator::Instance().MoveLimitForward();
}
float PaceMakerManager::BackwardLimitPosition() const
{
    const auto mine = MyPaceMaker();
    return (mine ? mine->DeadReckoningedPosition() : 0) - RunCoordinator::Instance().MoveLimitBackward();
}

void PaceMakerManager::Warp(float distance)
{
    _isWarp = true;
    if (const auto mine = MyPaceMaker()) mine->Teleport(distance);
}

void PaceMakerManager::UpdateProgresses()
{
    std::erase_if(_paceMakers, [](const auto& one) { return !one; });
    const auto mine = MyPaceMaker();
    if (!mine || !mine->IsReady()) return;
    float front = 0;
    for (const auto& one : _paceMakers) {
        one->UpdateProgress(TimeScaler::RunSpeed());
        front = std::max(front, one->DeadReckoningedPosition());
    }
    if (front > mine->BasePosition()) mine->Teleport(front);  // nobody's party is left behind
    MoveStage();
}

// The own pace maker's place on the course comes to lie where the world begins.
void PaceMakerManager::MoveStage()
{
    auto& stage = RunCoordinator::Instance().StageMovement();
    const Vector3 coord = MyPaceMaker()->BaseCoord(), at = stage.Place().WorldPosition();
    const Vector3 target{at.x - coord.x, at.y, at.z - coord.z};
    _movement = target - at;
    if (std::exchange(_isWarp, false) || std::abs(coord.z) >= Min_Warp_Distance) {
        stage.PlaceAt(target);
    } else {
        stage.MoveTo(target);
    }
}

}
