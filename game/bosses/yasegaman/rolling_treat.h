#pragma once

#include "game/bosses/actions/boon.h"
#include "game/run/step_order.h"

namespace Orvane {

// Something good that hops from place to place, and stays at the last one until somebody takes it.
class RollingTreat final : public Boon {
public:
    static constexpr int executionOrder = StepOrder::Thrown;

    void Roll(std::vector<Vector3> way, float hopTime);
    bool HasArrived() const { return _elapsed >= _hopTime * static_cast<float>(_way.size() - 1); }

private:
    void OnPhysicsStep() override;

    Ref<engine::Body> Rigidbody;
    Ref<engine::BoxCollider> Collider;
    std::vector<Vector3> _way{{}};
    float _hopTime = 1;
    float _elapsed = 0;
};

}
