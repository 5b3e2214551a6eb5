#pragma once

#include <vector>

#include "framework/app/behaviour.h"

namespace engine {
class Animator;
}

namespace Orvane {

class PlayerController;
class RushHero;

// Announces who rushes: a band slides in for each member, with whoever leads his party at this moment. Whoever plays
// alone brings all three.
class RushStartPartDirection : public BrindleBehaviour {
public:
    void EnableCharaCutIn();
    void ShowLeaders() const;

private:
    void ShowParty(const PlayerController& player) const;

    std::vector<Ref<RushHero>> PositionList;  // by the index of the member
    Ref<engine::Animator> Animator;
};

}
