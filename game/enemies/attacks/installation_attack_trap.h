#pragma once

#include "game/enemies/enemy_attackable.h"

namespace Orvane {

// Lies on the ground for a while and waits for somebody to step on it.
class InstallationAttackTrap : public EnemyAttackable {
public:
    void Spawn(const Vector3& position, float lifeTime);

private:
    Ref<Entity> StartEffect;
};

}
