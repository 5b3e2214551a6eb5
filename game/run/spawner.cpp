#include "game/run/spawner.h"

#include <algorithm>

#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(Spawner, _objectID, _objectType, SpawnObjectType, Trigger, LaneIndex, LaneFilter, LanePosition)

int Spawner::GetSpawnerID() const
{
    const auto all = _parent->GetGenerateGroups();
    const auto place = std::ranges::find(all, this, [](const auto& one) { return one.Get(); }) - all.begin();
    return static_cast<int>(place) + _parent->BlockIndex * 10000 + 10000;
}

void Spawner::OnStart()
{
    BrindleBehaviour::OnStart();
    _parent = GetInParent<Block>();
    if (!_parent) return;
    if (Trigger) {
        Trigger->OnTrigger().Subscribe([this](Unit) { Generate(); }).AddTo(this);
    } else {
        Generate();
    }
}

void Spawner::Generate()
{
    auto& run = RunCoordinator::Instance();
    run.Events.GenerateEvent.OnNext({
        .SpawnerID = GetSpawnerID(),
        .Parent = &Self(),
        .SpawnPoint = Place().WorldPosition() - run.StageRoot().place.WorldPosition(),
        .InitialLane = LaneIndex < 0 ? nullptr : _parent->Lane().GetLaneByIndex(LaneFilter, LaneIndex),
        .LaneFilter = LaneFilter,
        .LanePosition = LanePosition / _parent->Distance(),
        .Type = _objectType,
        .SpawnObjectType = SpawnObjectType,
        .ObjectId = _objectID,
    });
}

}
