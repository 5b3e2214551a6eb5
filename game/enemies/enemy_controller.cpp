#include "game/enemies/enemy_controller.h"

#include "engine/physics/physics.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_manager.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(EnemyController, Rigidbody, Speed)

namespace {

constexpr float Life_Distance = 30;  // behind the pace maker, where it is given up

}

void EnemyController::OnNetplayInstantiate(const net::Sender&)
{
    RunCoordinator::Instance().Events.SpawnGimmickEvent.OnNext(&View());
}

void EnemyController::Initialized(const Lane* lane, float initialDistance, std::shared_ptr<const Models::Enemy> master,
                                  bool isBoss)
{
    _master = std::move(master);
    _isBoss = isBoss;
    _laneMovement = std::make_unique<Orvane::LaneMovement>(RunCoordinator::Instance().Stage(), initialDistance,
                                                           Lane::FilterType::Enemy,
                                                           lane ? lane->GetIndex(Lane::FilterType::Enemy) : 0);
    Rigidbody->PlaceAt(_laneMovement->CurrentCoord());
    auto& manager = EnemyManager::Instance();
    manager.Add(*this);
    if (isBoss) manager.Target.Set(this);
}

const std::string& EnemyController::MasterID() const { return _master->ID; }

void EnemyController::OnPhysicsStep()
{
    const auto& run = RunCoordinator::Instance();
    if (!_laneMovement || !run.WasRunning.Value()) return;
    _laneMovement->Update(Speed * Time().delta);
    Rigidbody->MoveTo(_laneMovement->CurrentCoord());
    if (_laneMovement->Position() < run.BasePosition() - Life_Distance) DestroySelf();
}

void EnemyController::DestroySelf()
{
    if (!IsRemote()) View().Destroy();
}

void EnemyController::OnDestroy()
{
    if (const auto manager = EnemyManager::TryInstance()) manager->Remove(*this);
}

}
