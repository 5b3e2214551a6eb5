#pragma once

#include "game/enemies/skill_area.h"

namespace Orvane {

// What hurts a party: its own controller reports in each physics step that its leader stands in it. Then it rests for
// this party.
class EnemyAttackable : public SkillArea {
public:
    virtual void OnHit(const Ref<Collider>& collider, const Ref<Entity>& other);

protected:
    void OnCreate() override;

    float Interval = 0;  // seconds of rest; 0 is 2, and below 0 it doesn't rest
    SFXParam SpawnSFXParam;

private:
    Pauses _pauses;
};

}
