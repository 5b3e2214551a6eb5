#pragma once

#include "engine/net/netplay.h"
#include "game/combat/damage_info.h"
#include "game/data/master_types.h"
#include "game/enemies/boss_voice.h"
#include "game/run/lane.h"

namespace engine {
class Body;
class BoxCollider;
}

namespace Orvane {

class EnemyController;
class LaneMovement;

// How an enemy gets along: on its lane at its own speed, with its feet on the ground, or falling. Its controller lets
// it take its steps while the run runs.
//
// Copies do the same by themselves. What the owner streams is only the distance on the course, since each member's
// world scrolls with his own party; a copy makes up the difference within a fifth of a second.
class CommonBehaviour : public net::NetplayBehaviour {
public:
    virtual DamageSourceType GetDamageSourceType() const = 0;
    virtual Models::Attributes GetAttribute() const;
    virtual bool IsKnockbacking() const { return false; }
    virtual bool IsHarmfulGimmick() const { return _isHarmfulGimmick; }
    virtual BossVoice GetBossVoice(BossVoiceType) const { return {}; }
    virtual std::int32_t LeastLife() const { return 0; }  // that ordinary blows leave it
    virtual std::int32_t KeptLife() const { return 0; }   // that even a rush leaves it for now

    virtual void Initialize(EnemyController& controller);
    virtual void StartBattle() {}                // a boss's
    virtual void Step() { OnUpdatePosition(); }  // in each physics step of the run
    virtual void OnDead() {}
    virtual void SetActionSpeed(float) {}

    Orvane::EnemyController& EnemyController() const;
    Orvane::LaneMovement* LaneMovement() const;  // none off the lanes
    bool IsGrounded() const { return _isGrounded; }
    bool IsInitialize() const { return _enemyController.IsSet(); }

    void Stop() { _currentSpeed = 0; }
    void Resume() { _currentSpeed = Speed; }
    void EnableCollider() const;
    void DisableCollider() const;
    void ChangeLane(LaneGroupAnchor::Direction direction);

    // Units a second: along the course, to the side and up. What it does may change them.
    virtual float GetTraverseSpeed() const { return _currentSpeed; }
    virtual float GetSpeedX() const;
    virtual float GetSpeedY() const { return _fallSpeed; }
    virtual Vector3 GetCurrentCoord() const;  // where its lane wants it

protected:
    virtual void OnUpdatePosition();  // a step of its way
    virtual void UpdatePosition();    // the part of it along the course
    virtual void OnLanded() {}
    void OnNetplayStream(net::NetplayStream& stream) override;

    Ref<Body> Rigidbody;
    Ref<BoxCollider> Collider;
    float Speed = 0;
    float LaneChangePower = 10;  // the share of the way to its lane that it makes in a second

private:
    void FindGround(Vector3& target);

    bool _isHarmfulGimmick = false;
    Ref<Orvane::EnemyController> _enemyController;
    float _currentSpeed = 0;
    float _fallSpeed = 0;
    bool _isGrounded = false;
    float _gap = 0;  // between a copy and its owner, as far as it is left
    float _gapSpeed = 0;
};

}
