#pragma once

#include "engine/rx/flow.h"
#include "framework/app/behaviour.h"
#include "game/run/lane.h"

namespace Orvane {

class Character;

// Something that a character sends along its lane. It gathers at the party's side, then flies ahead; the lane is the
// one on which it appeared, wherever the party goes meanwhile.
class ProjectileAttack : public BrindleBehaviour {
public:
    void SetUp(Character& owner, float offset, int lanes = 0);  // beside its own
    void Spawn();                                               // one that flies begins anew
    const Ref<Entity>& GetCollider() const { return _collider; }

private:
    Flow<Unit> Fly();
    void Reset() const;
    void MoveTo(float distance) const;
    float PartyPosition() const;

    Ref<Entity> ChargeEffect;  // both may be absent
    Ref<Entity> LoopEffect;
    Ref<Entity> _collider;
    float ChargeTime = 0.3f;
    float LifeTime = 1;
    float Speed = 24;  // units a second, along the course

    Ref<Character> _owner;
    float _offset = 0;
    int _lane = 0, _lanes = 0;
    SerialSubscription _flight;
};

}
