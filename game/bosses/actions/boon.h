#pragma once

#include <string>

#include "game/enemies/enemy_attackable.h"
#include "game/run/skill_gifts.h"

namespace Orvane {

// Something good for whoever touches it, once.
class Boon : public EnemyAttackable {
public:
    void ResetAttack() { Destroy(); }
    bool IsTaken() const { return _isTaken; }
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override;

private:
    Ref<Entity> Shown, Thanks;             // until it is taken, and then
    std::string Gain = SkillGifts::Usual;  // what it says at the ring that it fills
    bool _isTaken = false;
};

}
