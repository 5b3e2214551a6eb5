#pragma once

#include <vector>

#include "framework/app/behaviour.h"
#include "game/player/throw_information.h"
#include "game/run/step_order.h"

namespace engine {
class BoxCollider;
class Body;
class Collider;
}

namespace Orvane {

class RunCoordinator;

// How a thing that can be lifted moves by itself: it falls and comes to rest, flies in an arc when it is thrown, and
// goes with the course all the while. All is worked out by each member, from the same throw.
class ThrowBehavior : public BrindleBehaviour {
public:
    static constexpr int executionOrder = StepOrder::Thrown;

    void Throw(const ThrowInformation& info);  // to nowhere ahead: it just falls
    void Stop() { _isAllowSimulate = false; }  // somebody holds it
    void Resume() { _isAllowSimulate = true; }

    const Stream<Vector3>& OnGroundEnterAsObservable() const { return _onGroundEnter; }  // where it lies then
    const Stream<Vector3>& OnGroundStayAsObservable() const { return _onGroundStay; }
    const Stream<Vector3>& OnGroundExitAsObservable() const { return _onGroundExit; }
    const Stream<Unit>& OnArrivalAsObservable() const { return _onArrival; }

protected:
    void OnPhysicsStep() override;

private:
    Vector3 CarriedAlong(const RunCoordinator& run) const;
    Vector3 Fly(const Vector3& from);
    Vector3 MeetGround(const Vector3& from, const Vector3& way);
    void StandOn(std::vector<Ref<engine::Collider>> ground, const Vector3& at);

    Ref<BoxCollider> Collider;
    Ref<Body> Rigidbody;
    bool _isAllowSimulate = true;

    // The flight: where it began, where it leads, and the point above that bends it. From the stage's root.
    bool _isThrowing = false;
    ThrowInformation _throw;
    Vector3 _startPoint;
    Vector3 _bendPoint;
    float _throwDistance = 0;

    std::vector<Ref<engine::Collider>> _grounded;
    Subject<Vector3> _onGroundEnter, _onGroundStay, _onGroundExit;
    Subject<Unit> _onArrival;
};

}
