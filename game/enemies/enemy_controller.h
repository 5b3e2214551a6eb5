#pragma once

#include "engine/net/netplay.h"
#include "game/run/lane_movement.h"
#include "game/run/step_order.h"

namespace engine {
class Body;
}

namespace Orvane {

namespace Models {
struct Enemy;
}

// An enemy on the course. The host makes and moves it.
class EnemyController : public net::NetplayBehaviour {
public:
    static constexpr int executionOrder = StepOrder::Enemies;

    void Initialized(const Lane* lane, float initialDistance, std::shared_ptr<const Models::Enemy> master, bool isBoss);
    void StartBattle() {}
    void DestroySelf();

    const std::string& MasterID() const;
    bool IsBoss() const { return _isBoss; }
    bool IsDead() const { return _isDead; }
    Orvane::LaneMovement& LaneMovement() const { return *_laneMovement; }

protected:
    void OnNetplayInstantiate(const net::Sender& sender) override;
    void OnPhysicsStep() override;
    void OnDestroy() override;

private:
    Ref<Body> Rigidbody;
    float Speed = -1;

    std::shared_ptr<const Models::Enemy> _master;
    std::unique_ptr<Orvane::LaneMovement> _laneMovement;
    bool _isBoss = false;
    bool _isDead = false;
};

}
