#pragma once

#include "engine/net/netplay.h"
#include "game/run/stage.h"

namespace Orvane {

// A place on the course: a group of lanes, and how far through it. Before the course reaches there it waits.
class StageProgress {
public:
    StageProgress(const Stage& stage, float initialDistance) : _stage(&stage) { ForceUpdate(initialDistance); }

    float Update(float distance);      // forwards, or backwards below 0; gives what the course had no room for
    void ForceUpdate(float distance);  // to a place counted from the beginning of the course

    float Position() const;
    const Stage& Target() const { return *_stage; }
    const Block* TraversingBlock() const;  // none while it waits
    const LaneGroupAnchor* TraversingLaneGroup() const;
    float LaneValue() const { return IsWaiting() ? 0 : _value; }  // through the group, from 0 to 1
    bool IsAllTraversed() const;

    void Exchange(net::NetplayStream& stream);

private:
    bool IsWaiting() const { return _block < 0; }
    int LastBlock() const { return static_cast<int>(_stage->ConnectedBlocks().size()) - 1; }
    int GroupCount() const { return static_cast<int>(TraversingBlock()->Lane().GetAnchorList().size()); }
    bool GoOn();  // into the next group; false at the end of the course
    bool GoBack();
    void SetShare(float share);  // through the block

    const Stage* _stage;
    std::int32_t _block = -1;
    int _group = 0;
    float _value = 0;  // while it waits, the distance at which it does
};

}
