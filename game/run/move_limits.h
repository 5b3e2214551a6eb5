#pragma once

#include "engine/object/component.h"
#include "framework/names.h"
#include "game/run/step_order.h"

namespace engine {
class Body;
class ParticleSystem;
}

namespace Orvane {

class PlayerController;

// The two lines between which the own party runs: as far before its pace maker and behind it as it may get. Whoever
// dashes against the front one or brakes against the rear one feels the wind that holds him.
class MoveLimits final : public Component {
public:
    static constexpr int executionOrder = StepOrder::Course + 1;  // the lines go along with the stage

private:
    void OnStart() override;
    void OnPhysicsStep() override;
    void OnUpdate() override;

    Ref<Body> FrontLine;
    Ref<Body> RearLine;
    Ref<ParticleSystem> MoveLimitEffect;
    Ref<Body> _held;  // the line that holds the party just now
};

}
