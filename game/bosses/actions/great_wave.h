#pragma once

#include "game/enemies/enemy_attackable.h"

namespace engine {
class Body;
class BoxCollider;
}

namespace Orvane {

class Beam;
class PlayerController;

// The blow of a great attack: an edge of light, and on it whatever its boss sends along, that runs over all lanes. It
// strikes whoever stands where it passes. Who is in the air gets away, however low, and who stands on its soft lane is
// carried.
class GreatWave final : public EnemyAttackable {
public:
    int SoftLane = -1;  // of players'. Below 0 there is none
    const Stream<Unit>& OnCarry() const { return _carries; }
    bool HasStruck() const { return _hasStruck; }  // the party here, since it began

    void Begin(const Vector3& at, float width, float tail = 0);  // so much behind its edge strikes as well
    void MoveTo(const Vector3& at);                              // in a physics step
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override;

private:
    Ref<Body> Rigidbody;
    Ref<BoxCollider> Collider;
    Ref<Beam> Edge;
    float FlatTime = 0;  // for which whom it strikes lies flat. 0: he is thrown up
    Subject<Unit> _carries;
    bool _hasStruck = false;
    float _thick = 0;  // as it was made
    SerialSubscription _felt;
};

}
