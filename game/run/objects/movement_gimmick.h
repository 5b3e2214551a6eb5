#pragma once

#include <vector>

#include "engine/physics/collider.h"
#include "framework/names.h"
#include "game/run/step_order.h"

namespace Orvane {

// A platform that slides to a part of its way.
class MovementGimmick final : public Component {
public:
    static constexpr int executionOrder = StepOrder::Course + 1;  // who stands on it finds it moved

    void Move(float ratio) { _goalPosition = _defaultPosition + MovedPosition * ratio; }  // below 0 the other way
    void Return() { _goalPosition = _defaultPosition; }

protected:
    void OnCreate() override;
    void OnPhysicsStep() override;

private:
    float MoveSpeed = 1;    // units a second
    Vector3 MovedPosition;  // its whole way
    Vector3 _defaultPosition;
    Vector3 _goalPosition;
};

// How many parties stand in any of these colliders. Asked anew each time, since a party that is switched off inside
// never leaves.
int CountParties(const std::vector<Ref<Collider>>& colliders);

}
