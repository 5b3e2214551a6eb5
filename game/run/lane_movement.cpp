#include "game/run/lane_movement.h"

#include "engine/core/numbers.h"

namespace Orvane {

LaneMovement::LaneMovement(const Stage& stage, float initialAbsoluteDistance, Lane::FilterType filterType,
                           int initialLaneIndex)
    : Progress(stage, initialAbsoluteDistance), _filterType(filterType), _laneIndex(initialLaneIndex)
{
}

void LaneMovement::Update(float distance) { Progress.Update(distance); }
void LaneMovement::ForceMove(float distance) { Progress.ForceUpdate(distance); }

// Where a block has fewer lanes, one runs on at its edge.
const Lane* LaneMovement::CurrentLane() const
{
    const auto* group = Progress.TraversingLaneGroup();
    if (!group) return nullptr;
    const int last = group->LaneCountForFilterType(_filterType) - 1;
    return group->GetLaneByIndex(_filterType, Clamp(_laneIndex, 0, last));
}

bool LaneMovement::ChangeLane(LaneGroupAnchor::Direction direction)
{
    const auto* lane = CurrentLane();
    const auto* next = lane ? lane->Parent().GetAdjacentLane(*lane, _filterType, direction) : nullptr;
    if (next) _laneIndex = next->GetIndex(_filterType);
    return next;
}

bool LaneMovement::ForceChangeLane(int laneIndex)
{
    const auto* group = Progress.TraversingLaneGroup();
    if (!group || !group->GetLaneByIndex(_filterType, laneIndex)) return false;
    _laneIndex = laneIndex;
    return true;
}

Vector3 LaneMovement::CurrentCoord() const
{
    const auto* lane = CurrentLane();
    return lane ? lane->GetCoordFromT(Progress.LaneValue()) : Vector3();
}

float LaneMovement::AbsoluteHeight() const
{
    const auto* block = Progress.TraversingBlock();
    return block ? block->AbsoluteHeight : 0;
}

}
