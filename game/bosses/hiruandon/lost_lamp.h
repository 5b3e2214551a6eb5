#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

class LaneMovement;
class LampLight;

// The lamp of an anglerfish that he has dropped. It floats over a lane of the players and shines down on it, and rolls
// on to another. While somebody is in its light it grows.
class LostLamp final : public BrindleBehaviour {
public:
    void Drop(int lane);
    void RollTo(int lane) { _lane = lane; }
    int Lane() const { return _lane; }
    bool IsGrown() const { return _grown >= 1; }
    void Move(const LaneMovement& owner, int litLane);  // each frame in which it is seen, and who may be in its light

private:
    Ref<Entity> Lamp;       // what is seen of it
    Ref<LampLight> Pool;    // its light
    Ref<Entity> Rolling;    // is there while it rolls on
    float GrowTime = 0.8f;  // in its light, until it is all there
    float Ahead = 1.2f;     // of the party, so that one sees who waits there
    int _lane = 0;
    float _at = 0;     // on its way there
    float _grown = 0;  // the share of all its light
};

}
