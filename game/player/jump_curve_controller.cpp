#include "game/player/jump_curve_controller.h"

#include <algorithm>

#include "engine/physics/physics.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(JumpCurveController, Curve, KnockbackCurve, DownTime)

void JumpCurveController::OnApplyCurveStateChanged(bool isApplied)
{
    if (std::exchange(_isApplied, isApplied) && !isApplied) Hear(State::ForceFalling);
}

// Who jumps leaves the ground a step later. That is no fall: the jump goes on, from its beginning.
void JumpCurveController::Hear(State candidate)
{
    const State before = std::exchange(_heard, candidate);
    const bool hasJustLeft = before == State::Jumping || before == State::Knockbacking;
    _state = candidate == State::Falling && hasJustLeft ? before
             : candidate == State::ForceFalling         ? State::Falling
                                                        : candidate;
    _currentTime = _state == State::Falling ? DownTime : 0;
    // On the ground a little of gravity keeps it there.
    Velocity = _state == State::Grounding ? Physics::Instance().gravity.y * physicsStep : 0;
}

void JumpCurveController::UpdateVelocity(float deltaTime)
{
    if (!_isApplied || _state == State::Grounding || _state == State::None) return;
    const auto& curve = _state == State::Knockbacking ? KnockbackCurve : Curve;
    const float before = _currentTime, end = curve.Length();
    _currentTime += deltaTime;
    if (before >= end) return;  // it keeps its last speed
    const float now = std::min(_currentTime, end);
    Velocity = (curve.Evaluate(now) - curve.Evaluate(before)) / (now - before);
}

}
