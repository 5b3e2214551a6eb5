#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// Lets a paper figure feel its weight: it leans into a turn, gives when it lands, and holds still for a moment when it
// hits something.
class FigureWeight : public BrindleBehaviour {
public:
    void Lean(float speed) { _leaning = speed; }        // to the side, in units a second
    void Squash(float strength) { _push += strength; }  // above 0 flat, below 0 long
    void Flatten(float seconds);                        // something sits on it
    void Stop(float seconds);                           // of its motion alone
    bool IsStopped() const { return _stopped > 0; }
    void SetActionSpeed(float speed);  // that it has otherwise

protected:
    void OnUpdate() override;

private:
    float _leaning = 0;
    float _lean = 0;
    float _squash = 0;  // swings back to 0
    float _push = 0;
    float _flat = 0;  // seconds left
    float _stopped = 0;
    float _actionSpeed = 1;
};

}
