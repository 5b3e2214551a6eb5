#include "game/run/lane.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "game/run/block.h"

namespace Orvane {

FIELDS(Lane, Points, _type)
FIELDS(LaneGroupAnchor, Lanes, _baseLane, AnchorIndex, LaneChangeRestrictedIndexes)
FIELDS(LaneController, Anchors)

// ---- A lane ----

float Lane::Distance() const { return _parent->Distance(); }
float Lane::AbsoluteDistance() const { return _parent->AbsoluteDistance(); }
int Lane::GetIndex(FilterType filter) const { return _parent->GetLaneIndex(*this, filter); }

Vector3 Lane::GetCoordFromT(float t) const
{
    return Lerp(Points.front()->place.WorldPosition(), Points.back()->place.WorldPosition(), Clamp01(t));
}

Vector3 Lane::GetCoordFromPosition(float position) const
{
    const float distance = Distance();
    return GetCoordFromT(distance > 0 ? (position - AbsoluteDistance()) / distance : 0);
}

float Lane::GetLength() const
{
    return (Points.back()->place.WorldPosition() - Points.front()->place.WorldPosition()).Length();
}

// ---- Lanes side by side ----

float LaneGroupAnchor::Distance() const { return _parent->GetAnchorDistance(); }
float LaneGroupAnchor::AbsoluteDistance() const { return _parent->GetAnchorAbsoluteDistance(*this); }

std::vector<const Lane*> LaneGroupAnchor::GetFilteredLane(Lane::FilterType filter) const
{
    std::vector<const Lane*> passing;
    for (const auto& lane : Lanes) {
        if (lane->Passes(filter)) passing.push_back(lane.Get());
    }
    return passing;
}

int LaneGroupAnchor::LaneCountForFilterType(Lane::FilterType filter) const
{
    return static_cast<int>(std::ranges::count_if(Lanes, [&](const auto& lane) { return lane->Passes(filter); }));
}

int LaneGroupAnchor::GetLaneIndex(const Lane& lane, Lane::FilterType filter) const
{
    int index = 0;
    for (const auto& one : Lanes) {
        if (!one->Passes(filter)) continue;
        if (one.Get() == &lane) return index;
        ++index;
    }
    return -1;
}

const Lane* LaneGroupAnchor::GetLaneByIndex(Lane::FilterType filter, int index) const
{
    if (index < 0) return nullptr;
    for (const auto& one : Lanes) {
        if (one->Passes(filter) && index-- == 0) return one.Get();
    }
    return nullptr;
}

const Lane* LaneGroupAnchor::GetAdjacentLane(const Lane& lane, Lane::FilterType filter, Direction direction) const
{
    const int index = GetLaneIndex(lane, filter);
    if (index < 0) return nullptr;
    const int target = direction == Direction::Left ? index - 1 : index + 1;
    const bool isRestricted =
        std::ranges::find(LaneChangeRestrictedIndexes, std::min(index, target)) != LaneChangeRestrictedIndexes.end();
    return isRestricted ? nullptr : GetLaneByIndex(filter, target);
}

const Lane* LaneGroupAnchor::GetConnectedLane(const Lane& lane, Lane::FilterType filter) const
{
    const int index = GetLaneIndex(lane, filter);
    if (!_connected || index < 0) return nullptr;
    return _connected->GetLaneByIndex(filter, index + _connected->AnchorIndex - AnchorIndex);
}

void LaneGroupAnchor::Connect(LaneGroupAnchor& next)
{
    _connected = &next;
    next._connected = this;
}

// ---- All of a block ----

void LaneController::Prepare(const Block& parent)
{
    _parent = &parent;
    for (const auto& group : Anchors) {
        group->_parent = this;
        group->_baseLane->_parent = group.Get();
        for (const auto& lane : group->Lanes) lane->_parent = group.Get();
    }
}

float LaneController::GetAnchorDistance() const { return _parent->Distance() / static_cast<float>(Anchors.size()); }

float LaneController::GetAnchorAbsoluteDistance(const LaneGroupAnchor& anchor) const
{
    const auto place = std::ranges::find(Anchors, &anchor, [](const auto& one) { return one.Get(); }) - Anchors.begin();
    return _parent->AbsoluteDistance + GetAnchorDistance() * static_cast<float>(place);
}

const Lane* LaneController::ChangeLane(const Lane& from, Lane::FilterType filter,
                                       LaneGroupAnchor::Direction direction) const
{
    return from.Parent().GetAdjacentLane(from, filter, direction);
}

}
