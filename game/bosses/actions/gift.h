#pragma once

#include "game/enemies/enemy_attackable.h"

namespace Orvane {

// Something good for whoever touches it, once.
class Gift : public EnemyAttackable {
public:
    void ResetAttack() { Destroy(); }
    bool IsTaken() const { return _isTaken; }
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override;

private:
    Ref<Entity> Shown, Thanks;  // until it is taken, and then
    bool _isTaken = false;
};

}
