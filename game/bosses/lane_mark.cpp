/*
 * Sets a mark on a player's lane at a fixed distance before the boss. To change lanes it shrinks,
 * is set down on the new lane by OnUpdate, and grows again. Both phases share the clock _since,
 * and _isLeaving tells Size which one it measures.
 */
#include "game/bosses/lane_mark.h"

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/run/lane_movement.h"

namespace Orvane {

FIELDS(LaneMark, Offset, SortingOrder)

namespace {

constexpr float Coming_Time = 0.25f, Leaving_Time = 0.15f;

}

BossCustomizableBehaviour& LaneMark::Boss() const
{
    if (!_boss) _boss = GetInParent<BossCustomizableBehaviour>();
    return *_boss;
}

void LaneMark::Spawn(int laneIndex)
{
    Self().SetActive(true);
    SetPositionFromLane(laneIndex);
}

void LaneMark::GoTo(int laneIndex)
{
    if (std::exchange(_nextLaneIndex, laneIndex) == laneIndex || !IsShown()) return;
    // Already leaving, it keeps its clock: another call only changes the lane on which it comes
    // up.
    if (!std::exchange(_isLeaving, true)) _since = 0;
}

void LaneMark::OnUpdate()
{
    _since += Time().delta;
    if (_isLeaving && _since >= Leaving_Time) SetPositionFromLane(_nextLaneIndex);
}

void LaneMark::SetPositionFromLane(int laneIndex)
{
    _nextLaneIndex = laneIndex;
    _isLeaving = false;
    _since = 0;
    const auto* movement = Boss().LaneMovement();
    const auto* group = movement ? movement->Progress.TraversingLaneGroup() : nullptr;
    const auto* lane = group ? group->GetLaneByIndex(Lane::FilterType::Player, laneIndex) : nullptr;
    if (!lane) return;  // the course is narrower here: it stays where it was
    const Vector3 boss = Boss().Place().WorldPosition();
    const float x = lane->GetCoordFromT(movement->Progress.LaneValue()).x;
    Place().SetWorldPosition({x, Place().WorldPosition().y, boss.z - Offset});
}

float LaneMark::Size() const
{
    // After 0.075 of the 0.15 seconds this gives 0.5.
    if (_isLeaving) return 1 - Clamp01(_since / Leaving_Time);
    // OutBack overshoots, so the size passes 1 for a moment before it settles there.
    return Eased(Ease::OutBack, Clamp01(_since / Coming_Time));
}

}
