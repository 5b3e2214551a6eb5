#pragma once

#include "game/player/player_companions.h"
#include "game/player/player_part.h"
#include "game/player/throw_information.h"

namespace engine {
class BoxCollider;
class Body;
}

namespace Orvane {

class IThrowTarget;
class Liftable;
class Lifter;

// Picks up what the party runs into and carries it above the leader's head. It is thrown ahead on the player's word, or
// by itself as soon as something that takes it is near.
class PartyLifter : public PlayerPart, public IPartyLifter {
public:
    static constexpr int executionOrder = StepOrder::Thrown + 1;  // what it carries goes with the party

    void Begin() override;
    bool IsLifted() const override;
    void Drop() override;
    void LifterDisable() override;

    // ---- To all members
    void PlayThrow();

protected:
    void OnTriggerStay(const Touch& touch) override;
    void OnPhysicsStep() override;

private:
    bool CanLift() const;
    void LiftNearest();
    Ref<Liftable> TryGetNearLiftable() const;
    void Carry(Liftable& held);

    void UpdateThrowGuide(const Liftable& held);
    Ref<IThrowTarget> FindThrowTarget(const Liftable& held) const;
    std::optional<Vector3> GroundBelow(const Vector3& aim, const Liftable& held) const;
    void Throw();

    Ref<Orvane::Lifter> Lifter;
    Ref<BoxCollider> Collider;
    Ref<Body> ThrowPointMarker;
    float ThrowSpeed = 22;
    float ThrowDistance = 14;
    float ExtentX = 9;  // how wide and high it looks for something to throw at
    float ExtentY = 8;
    float AutoThrowDistance = 0.7f;  // a share of ThrowDistance
    float ReliftInterval = 1;        // seconds

    std::vector<Ref<Liftable>> _liftableList;  // that the party touches
    float _untilRelift = 0;
    bool _isAiming = false;   // from the lift to the throw
    ThrowInformation _throw;  // as it would go now

    Ref<Entity> _joint;  // where the leader carries it,
    float _pull = 0;     // and how much of the way there it goes in each step
};

}
