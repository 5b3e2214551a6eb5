#include "game/player/player_controller.h"

#include <algorithm>

#include "engine/physics/physics.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PlayerController, Rigidbody, Collider)
CALLS(Owner, PlayerController, CallReady, CallSync, CallGetReward)

void PlayerController::OnNetplayInstantiate(const net::Sender&)
{
    auto& run = RunCoordinator::Instance();
    Self().SetParent(&run.PlayerRoot());
    run.Events.SpawnPlayerEvent.OnNext(this);
    if (!IsRemote()) run.Events.OnGetRewardLocal.Subscribe([this](int spawnerID) { GetReward(spawnerID); }).AddTo(this);
}

void PlayerController::GetReward(std::int32_t spawnerID)
{
    Call<&PlayerController::CallGetReward>(net::To::All, spawnerID);
}

void PlayerController::CallGetReward(std::int32_t spawnerID)
{
    if (std::ranges::find(_getRewards, spawnerID) != _getRewards.end()) return;
    _getRewards.push_back(spawnerID);
    _onGetReward.OnNext(spawnerID);
}

void PlayerController::Initialized(int index)
{
    const auto& stage = RunCoordinator::Instance().Stage();
    _laneMovement = std::make_unique<Orvane::LaneMovement>(stage, 0.0f, Lane::FilterType::Player, index);
    Rigidbody->PlaceAt(_laneMovement->CurrentCoord());
}

void PlayerController::Ready() { Call<&PlayerController::CallReady>(net::To::AllInTurn); }
void PlayerController::StartSync(int index) { Call<&PlayerController::CallSync>(net::To::AllInTurn, index); }

// It keeps the pace of its pace maker, on the ground of its lane.
void PlayerController::OnPhysicsStep()
{
    if (!_laneMovement || !_isRunning) return;
    const auto& run = RunCoordinator::Instance();
    if (!IsRemote()) _laneMovement->Update(run.BasePosition() - _laneMovement->Position());
    const Vector3 lane = _laneMovement->CurrentCoord(), above{lane.x, lane.y + 3, lane.z};
    const auto ground = Physics::Instance().Cast(Collider->PoseAt(above), -Vector3::Up, 20, LayerBit(Layer::Ground));
    Rigidbody->MoveTo(ground.empty() ? lane : Vector3{lane.x, above.y - ground.front().distance, lane.z});
}

void PlayerController::OnNetplayStream(net::NetplayStream& stream)
{
    float position = _laneMovement ? _laneMovement->Position() : 0;
    std::int32_t lane = _laneMovement ? _laneMovement->LaneIndex() : 0;
    stream.Exchange(position, lane);
    if (stream.IsWriting() || !_laneMovement) return;
    _laneMovement->ForceMove(position);
    _laneMovement->ForceChangeLane(lane);
}

}
