#pragma once

#include "engine/rx/flow.h"
#include "game/enemies/ai/enemy_action.h"

namespace Orvane {

constexpr const char* Rest_Aroma = "GMK500";

// The boss loses scents on the players' lanes while he moves. The host asks for them; they come up for everybody.
class SpawnRestAromaAction final : public EnemyAction {
public:
    Stream<bool> Action(const ActionParam&) override { return Scatter(); }

private:
    Flow<bool> Scatter();
    void SpawnAroma(int laneIndex) const;

    // For each lane the whole units that he has moved when he loses one.
    std::vector<int> OneLaneInterval, TwoLaneInterval, ThreeLaneInterval, FourLaneInterval;
    float OffsetPosition = 0;
    float OffsetHeight = 0;
    float BaseSpawnPosition = 40;  // ahead of the party
};

}
