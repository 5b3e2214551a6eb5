#pragma once

#include "engine/rx/flow.h"
#include "game/enemies/enemy_attackable.h"
#include "game/run/step_order.h"

namespace engine {
class Body;
class BoxCollider;
}

namespace Orvane {

class EnemyController;
class WarningArea;

// Flies straight to a place and is gone there.
class ShotAttackObject : public EnemyAttackable {
public:
    static constexpr int executionOrder = StepOrder::Thrown;

    void Initialize(const Vector3& target, const Vector3& spawn, float speed);

protected:
    void OnPhysicsStep() override;
    void MoveAside(const Vector3& way);  // and also where it flies

    Ref<Body> Rigidbody;

private:
    Vector3 _targetPosition;
    float _speed = 0;
};
using SimpleLaneAttackObject = ShotAttackObject;

// Appears before its enemy and waits there until it is sent off. Shortly before, its way turns red.
class StayAndGoAttackObject : public ShotAttackObject {
public:
    void Initialize(const Vector3& spawn, const Vector3& target, float speed, float delay);
    Flow<Unit> Go();  // a unit as it flies off
    void Hop(float aside);
    void Sink(float way) { _sinking = way; }  // with what it sits on
    float Delay() const { return _delay; }    // from when it is sent off

protected:
    void OnPhysicsStep() override;

private:
    SFXParam GoSFXParam;
    Ref<Entity> SpawnEffect;  // until it shows itself
    Ref<Entity> LaunchEffect;
    Ref<Entity> ShownBody;
    Ref<Entity> Perch;            // on which it waits,
    Ref<Entity> Still, Restless;  // until it is its turn, and then
    Ref<WarningArea> Way;
    float StartShowTime = 0;
    float _delay = 0;
    float _hopping = 0;  // seconds that are left of it,
    float _aside = 0;    // and how far it takes it
    float _sinking = 0;  // that is left of it
    bool _isFlying = false;
};

// Stands on the ground and hurts for a while.
class SpawnAttackObject : public EnemyAttackable {
public:
    struct SpawnAttackParam {
        float HitTime = 0;     // seconds during which it hurts,
        float ObjectTime = 0;  // and those after which it is gone
    };
    void Initialize(const SpawnAttackParam& param);
};

// Flies in an arc to the ground before its enemy, and leaves something there.
class ParabolaShotAttackObject : public EnemyAttackable {
public:
    static constexpr int executionOrder = StepOrder::Thrown;

    void Initialize(EnemyController& attacker, const Models::SkillData& skill, const Vector3& spawn, float flightTime);

protected:
    void OnPhysicsStep() override;

private:
    void Land();

    Ref<Body> Rigidbody;
    Ref<BoxCollider> Collider;
    float Height = 1;  // of its arc's control point, above 1
    float Range = 10;  // how far it flies, towards the party
    Ref<Entity> PondObject;
    SpawnAttackObject::SpawnAttackParam SpawnAttackParam;

    Ref<EnemyController> _attacker;
    Models::SkillData _skill;
    Vector3 _startPoint, _goalPoint;  // on the stage, which moves meanwhile
    bool _hasGround = false;
    float _flightTime = 0;
    float _elapsedTime = 0;
};

}
