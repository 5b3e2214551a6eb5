#pragma once

#include <vector>

#include "engine/core/fields.h"
#include "engine/object/entity.h"
#include "framework/names.h"

// The ways on which all move that takes part in a run. Each block of the course has its lanes in groups, one behind the
// other; the lanes of a group lie side by side.
namespace Orvane {

class Block;
class LaneController;
class LaneGroupAnchor;

constexpr float LaneWidth = 1.5f;
constexpr float MiddleOfLane(int lane) { return (static_cast<float>(lane) - 1.5f) * LaneWidth; }  // a player's

// Who may use a lane. As a filter it lets pass the lanes that are open to all it names.
ENUM(LaneFilterType, Nothing = 0, Player = 1, Enemy = 2, Everything = 3)

// A straight way, from its first point to its last.
class Lane : public Component {
public:
    using FilterType = LaneFilterType;

    FilterType Type() const { return _type; }
    bool Passes(FilterType filter) const { return (static_cast<int>(filter) & ~static_cast<int>(_type)) == 0; }
    const LaneGroupAnchor& Parent() const { return *_parent; }

    float Distance() const;  // of its group, along the course
    float AbsoluteDistance() const;
    int GetIndex(FilterType filter) const;

    // Places in the world. Beyond its ends a lane goes no further.
    Vector3 GetCoordFromT(float t) const;
    Vector3 GetCoordFromPosition(float position) const;

    float GetLength() const;  // as it is drawn, which may differ from its distance on the course
    float GetLengthFromT(float t) const { return GetLength() * t; }  // this and the next: asked by nobody yet
    float GetTFromDistance(float distance) const { return distance / GetLength(); }

private:
    friend class LaneController;
    std::vector<Ref<Entity>> Points;
    FilterType _type = FilterType::Everything;
    const LaneGroupAnchor* _parent = nullptr;
};

// Lanes side by side, from left to right.
class LaneGroupAnchor : public Component {
public:
    enum class Direction { Left, Right };

    const Lane& BaseLane() const { return *_baseLane; }  // the middle of the course, and the measure of progress
    const LaneGroupAnchor* Connected() const { return _connected; }  // of the neighbouring block
    const LaneController& Parent() const { return *_parent; }
    float Distance() const;
    float AbsoluteDistance() const;

    std::vector<const Lane*> GetFilteredLane(Lane::FilterType filter) const;
    int LaneCountForFilterType(Lane::FilterType filter) const;
    int GetLaneIndex(const Lane& lane, Lane::FilterType filter) const;     // -1: not among them
    const Lane* GetLaneByIndex(Lane::FilterType filter, int index) const;  // or none
    const Lane* GetAdjacentLane(const Lane& lane, Lane::FilterType filter, Direction direction) const;  // or none
    // That goes on from it, or none. Asked by nobody yet.
    const Lane* GetConnectedLane(const Lane& lane, Lane::FilterType filter) const;

    void Connect(LaneGroupAnchor& next);

private:
    friend class LaneController;
    std::vector<Ref<Lane>> Lanes;
    Ref<Lane> _baseLane;
    int AnchorIndex = 0;                           // where lane 0 lies when groups are joined
    std::vector<int> LaneChangeRestrictedIndexes;  // nobody passes between such a lane and the next

    const LaneGroupAnchor* _connected = nullptr;
    const LaneController* _parent = nullptr;
};

// All lanes of a block.
class LaneController : public Component {
public:
    void Prepare(const Block& parent);  // everybody learns where he belongs

    const Block& Parent() const { return *_parent; }
    const std::vector<Ref<LaneGroupAnchor>>& GetAnchorList() const { return Anchors; }  // in course order
    LaneGroupAnchor& StartAnchor() const { return *Anchors.front(); }
    LaneGroupAnchor& EndAnchor() const { return *Anchors.back(); }
    bool IsConnected() const { return StartAnchor().Connected(); }
    void Connect(const LaneController& next) const { EndAnchor().Connect(next.StartAnchor()); }

    float GetAnchorDistance() const;  // each of them has the same share of the block
    float GetAnchorAbsoluteDistance(const LaneGroupAnchor& anchor) const;  // asked by nobody yet
    const Lane* GetLaneByIndex(Lane::FilterType filter, int index) const
    {
        return StartAnchor().GetLaneByIndex(filter, index);
    }
    // Asked by nobody yet: parties and enemies step aside by LaneMovement.
    const Lane* ChangeLane(const Lane& from, Lane::FilterType filter, LaneGroupAnchor::Direction direction) const;

private:
    std::vector<Ref<LaneGroupAnchor>> Anchors;
    const Block* _parent = nullptr;
};

}
