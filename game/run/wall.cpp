#include "game/run/wall.h"

#include <algorithm>

#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

const IWall* WallManager::Nearest() const
{
    const IWall* nearest = nullptr;
    for (const auto* wall : _walls) {
        if (wall->Type() == WallType::Player || !wall->IsActive()) continue;
        if (!nearest || wall->TailPosition() < nearest->TailPosition()) nearest = wall;
    }
    return nearest;
}

void WallBehaviourBase::OnCreate()
{
    RunCoordinator::Instance().WallManager.Add(*this);
    OnWallCreate();
}

void WallBehaviourBase::OnDestroy()
{
    OnWallDestroy();
    if (const auto run = RunCoordinator::TryInstance()) run->WallManager.Remove(*this);
}

bool PlayerGroup::IsKnown() const
{
    return !_players.empty() && std::ranges::all_of(_players, [](const auto& one) { return one->IsInitialized(); });
}

float PlayerGroup::HeadPosition() const
{
    if (!IsKnown()) return 0;
    float head = _players.front()->LaneMovement().Position();
    for (const auto& one : _players) head = std::max(head, one->LaneMovement().Position());
    return head;
}

float PlayerGroup::TailPosition() const
{
    if (!IsKnown()) return 0;
    float tail = _players.front()->LaneMovement().Position();
    for (const auto& one : _players) tail = std::min(tail, one->LaneMovement().Position());
    return tail;
}

}
