#pragma once

#include "game/enemies/ai/enemy_action.h"
#include "game/enemies/knock_back_manager.h"
#include "game/enemies/knock_backable_behaviour.h"

namespace Orvane {

// An ordinary enemy that lies in wait: it stands until a party comes into its range, attacks, rests, and looks out
// again.
class AttackingBehaviour : public KnockBackableBehaviour {
public:
    virtual bool IsInAttackableRange() const = 0;

protected:
    void OnInitialize() override;

    Ref<EnemySkillAction> Attack;
    float ShotInterval = 0;  // seconds between its attacks

    // Of the party's pace maker, from a little behind it on.
    bool IsWithin(float distance) const;
};

}
