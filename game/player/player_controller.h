#pragma once

#include "engine/net/netplay.h"
#include "engine/rx/subject.h"
#include "game/run/act_sync_manager.h"
#include "game/run/lane_movement.h"
#include "game/run/step_order.h"

namespace engine {
class BoxCollider;
class Body;
}

namespace Orvane {

// One member's party in a run.
class PlayerController : public net::NetplayBehaviour, public IActSyncAgent {
public:
    static constexpr int executionOrder = StepOrder::Players;

    void Initialized(int index);  // its lane at the start
    void StartRun() { _isRunning = true; }
    void StopRun() { _isRunning = false; }
    void Ready();
    void CallReady() { _isReady = true; }

    bool IsInitialized() const { return _laneMovement != nullptr; }
    bool IsReady() const { return _isReady; }
    bool IsRunning() const { return _isRunning; }
    Orvane::LaneMovement& LaneMovement() const { return *_laneMovement; }
    int GetPartyHP() const { return 1000; }
    int PlayerNum() const { return View().Owner(); }

    void GetReward(std::int32_t spawnerID);  // on its own device; everybody hears of it
    const Stream<int>& OnGetReward() const { return _onGetReward; }
    const std::vector<int>& GetRewards() const { return _getRewards; }
    void CallGetReward(std::int32_t spawnerID);

    std::string AgentID() const override { return std::to_string(View().ID()); }
    int CurrentActIndex() const override { return _currentActIndex; }
    void StartSync(int index) override;
    void CallSync(std::int32_t index) { _currentActIndex = index; }

protected:
    void OnNetplayInstantiate(const net::Sender& sender) override;
    void OnNetplayStream(net::NetplayStream& stream) override;
    void OnPhysicsStep() override;

private:
    Ref<Body> Rigidbody;
    Ref<BoxCollider> Collider;
    std::unique_ptr<Orvane::LaneMovement> _laneMovement;
    int _currentActIndex = 0;
    std::vector<int> _getRewards;
    Subject<int> _onGetReward;
    bool _isReady = false;
    bool _isRunning = false;
};

}
