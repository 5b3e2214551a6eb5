/*
 * Translates attack ranges, given in lanes and lines, into places on the course. Two ways of
 * counting meet here: over all lanes of a group, and over those that players have. LanesAt picks
 * the lanes at a distance, and the area and spot functions build on it, giving nothing where no
 * lane is found.
 */
#include "game/enemies/ranges/enemy_attack_range.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "game/run/lane_movement.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(EnemyAttackRange, LaneOffset, LineOffset, Width, Depth, ActionIndex, Time)

namespace {

// Counted over all lanes of the group; no lane counts as 0.
int IndexOf(const Lane* lane) { return lane ? lane->GetIndex(Lane::FilterType::Nothing) : 0; }

// The lanes of a range in one group, from the left. Those that would lie beside the course are missing.
std::vector<const Lane*> LanesAt(float distance, int first, int width)
{
    const auto* group = RunCoordinator::Instance().Stage().GetLaneGroupAnchor(distance);
    if (!group) return {};
    auto lanes = group->GetFilteredLane(Lane::FilterType::Player);
    std::erase_if(lanes, [first](const Lane* lane) { return IndexOf(lane) < first; });
    // Lanes left of the course use up width: first -1 and width 3 leave 2, so lanes 0 and 1 remain
    // instead of three. A range wholly to the left ends at 0 through the max below.
    const int left = width + std::min(first, 0);
    lanes.resize(std::min(lanes.size(), static_cast<std::size_t>(std::max(left, 0))));
    return lanes;
}

}

int LaneIndex(const LaneMovement& attacker) { return IndexOf(attacker.CurrentLane()); }

std::optional<Vector3> MiddleOf(float distance, int firstLane, int width)
{
    const auto lanes = LanesAt(distance, firstLane, width);
    if (lanes.empty()) return {};
    return (lanes.front()->GetCoordFromPosition(distance) + lanes.back()->GetCoordFromPosition(distance)) / 2;
}

std::optional<Vector3> SpotBetween(const LaneMovement& attacker, float distance, float laneOffset)
{
    // Floor, not truncation, keeps the left side right: -0.5 becomes -1, and the rest of 0.5 lies
    // halfway between the left neighbour and the attacker's own lane.
    const float left = std::floor(laneOffset);
    const int first = LaneIndex(attacker) + static_cast<int>(left);
    const auto from = MiddleOf(distance, first, 1), to = MiddleOf(distance, first + 1, 1);
    // Without a lane to the right it settles for the left one; without the left one there is no
    // spot.
    return from && to ? Lerp(*from, *to, laneOffset - left) : from;
}

std::optional<Vector3> SpotOnLane(const LaneMovement& attacker, float distance, float playerLane)
{
    // With the attacker on lane 3 and the first player lane at 1 this is -2, so playerLane 2 gives
    // 0, his own lane.
    const auto first = LaneOffsetTo(0, attacker);
    return first ? SpotBetween(attacker, distance, static_cast<float>(*first) + playerLane) : std::nullopt;
}

std::optional<CourseArea> AreaOf(const EnemyAttackRange& range, const LaneMovement& attacker)
{
    const float base = RunCoordinator::Instance().BasePosition();
    const float front = base + LineDepth * range.LineOffset + LineDepth / 2;
    const float back = front - LineDepth * range.Depth;
    const int first = LaneIndex(attacker) + range.LaneOffset;
    // Looked up at both ends, since the lane group there may differ.
    const auto ahead = LanesAt(front, first, range.Width), behind = LanesAt(back, first, range.Width);
    if (ahead.empty() || behind.empty()) return {};
    // Lane coordinates are middles, so half a lane is added on either side to reach the outer
    // edges.
    const Vector3 from = ahead.front()->GetCoordFromPosition(front) - Vector3(LaneWidth / 2, 0, 0);
    const Vector3 to = behind.back()->GetCoordFromPosition(back) + Vector3(LaneWidth / 2, 0, 0);
    return CourseArea{(from + to) / 2, std::abs(to.x - from.x), std::abs(to.z - from.z)};
}

std::optional<std::int16_t> LaneOffsetTo(int playerLane, const LaneMovement& attacker)
{
    const auto* group = attacker.Progress.TraversingLaneGroup();
    const auto* lane = group ? group->GetLaneByIndex(Lane::FilterType::Player, playerLane) : nullptr;
    if (!lane) return {};
    // Both indices count over all lanes, so the result fits EnemyAttackRange's LaneOffset.
    return static_cast<std::int16_t>(IndexOf(lane) - LaneIndex(attacker));
}

int PlayerLaneCount(const LaneMovement& attacker)
{
    const auto* group = attacker.Progress.TraversingLaneGroup();
    return group ? group->LaneCountForFilterType(Lane::FilterType::Player) : 0;
}

}
