#pragma once

#include <deque>
#include <vector>

#include "engine/net/netplay.h"
#include "framework/app/behaviour.h"
#include "game/run/in_game_events.h"

namespace Orvane {

class InGameLoader;

// Makes what spawners ask for, a few in a frame. The host makes what all members share; each of them sets up his copy
// when it arrives. Rewards are one's own affair: everybody makes them for himself.
class ObjectGenerator : public BrindleBehaviour {
public:
    void Initialize(InGameLoader& master);
    // That wait. Asked by nobody yet.
    const std::vector<InGameEvents::GenerateEventParam>& GenerateEvents() const { return _requests; }

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void CreateObject(const InGameEvents::GenerateEventParam& request);
    void CreateReward(const std::string& address, const InGameEvents::GenerateEventParam& request);
    void SetUp(net::NetplayView& arrival);
    void SetUpEnemy(net::NetplayView& arrival);

    InGameLoader* _master = nullptr;
    std::vector<InGameEvents::GenerateEventParam> _requests;
    std::deque<Ref<net::NetplayView>> _arrivals;
    std::vector<Ref<net::NetplayView>> _early;  // enemies whose block hasn't been joined here yet
};

}
