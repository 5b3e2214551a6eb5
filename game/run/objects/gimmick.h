#pragma once

#include "engine/net/netplay.h"
#include "framework/names.h"
#include "game/run/step_order.h"

namespace Orvane {

class PlayerController;

// What stands on the course besides enemies and does something. The host makes it, every member has a copy, and its
// owner ends it for all: at the latest when the party has left it behind.
class Gimmick : public net::NetplayBehaviour {
public:
    static constexpr int executionOrder = StepOrder::Gimmicks;

    virtual void Initialize();  // it has been put where the course wants it, counted from the beginning of the stage
    void DestroySelf();         // on other devices than its owner's nothing happens

protected:
    void OnNetplayInstantiate(const net::Sender& sender) override;
    void OnPhysicsStep() final;
    virtual void OnFixedUpdate() {}  // in each physics step of the run
    virtual void Leave() { DestroySelf(); }
};

// What one picks up. All members make it for themselves, and it vanishes everywhere when anybody has taken it.
class RewardGimmick : public Gimmick {
public:
    void RewardInitialize(int instanceID);  // the number of its spawner, the same for everybody

protected:
    virtual void OnGet() = 0;  // it counts, whoever has taken it
    virtual void OnHit();      // the own party has touched it
    void OnTriggerEnter(const Touch& touch) final;
    void OnFixedUpdate() final;
    void Leave() final { Destroy(); }

private:
    void Destroy();

    int instanceID = 0;
};

// The party to which a collider belongs, if it is this device's own.
Ref<PlayerController> OwnParty(const Ref<Collider>& collider);

}
