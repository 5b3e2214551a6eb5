#pragma once

#include "game/run/stage_progress.h"

namespace Orvane {

// Keeps somebody on a lane of the course. How his body gets from one lane to the next is up to him.
class LaneMovement {
public:
    LaneMovement(const Stage& stage, float initialAbsoluteDistance, Lane::FilterType filterType, int initialLaneIndex);

    void Update(float distance);
    void ForceMove(float distance);                         // to a place counted from the beginning of the course
    bool ChangeLane(LaneGroupAnchor::Direction direction);  // false: there is none, or one may not go there
    bool ForceChangeLane(int laneIndex);

    float Position() const { return Progress.Position(); }
    const Lane* CurrentLane() const;  // none before the course has a block
    int LaneIndex() const { return _laneIndex; }
    Vector3 CurrentCoord() const;  // in the world
    float AbsoluteHeight() const;

    StageProgress Progress;

private:
    Lane::FilterType _filterType;
    int _laneIndex;
};

}
