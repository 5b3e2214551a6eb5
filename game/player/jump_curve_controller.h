#pragma once

#include "engine/core/curve.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// Moves a party up and down by drawn curves: a jump is as high and as long as its curve says, on every device. Who owns
// it tells what happens, then asks for the speed in each physics step.
class JumpCurveController : public BrindleBehaviour {
public:
    void OnJump() { Hear(State::Jumping); }
    void OnKnockback() { Hear(State::Knockbacking); }
    void OnGroundStateChanged(bool isGrounded) { Hear(isGrounded ? State::Grounding : State::Falling); }
    void OnApplyCurveStateChanged(bool isApplied);  // not while something else holds the party up

    void UpdateVelocity(float deltaTime);
    float Velocity = 0;  // upwards, in units a second

private:
    enum class State { None, Jumping, Knockbacking, Grounding, Falling, ForceFalling };
    void Hear(State candidate);

    engine::Curve Curve;  // height over seconds; a fall is its last part
    engine::Curve KnockbackCurve;
    float DownTime = 0;  // where in the curve a fall begins

    State _heard = State::None;  // the last one, as it was said
    State _state = State::None;
    bool _isApplied = true;
    float _currentTime = 0;  // on the curve
};

}
