#include "engine/core/fields.h"
#include "framework/app/behaviour.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Turns a round stage under the party, from the run's start on.
class CircleRotation final : public BrindleBehaviour {
    void OnPhysicsStep() override
    {
        _hasBegun |= RunCoordinator::Instance().WasRunning.Value();
        if (!_hasBegun || !CircleStage || !CircleStage->IsActive()) return;
        Place().rotation = Place().rotation * Quaternion::AngleAxis(Speed, Vector3::Up);
    }

    Ref<Entity> CircleStage;
    float Speed = -0.5f;  // degrees a step
    bool _hasBegun = false;
};

FIELDS(CircleRotation, CircleStage, Speed)

}
