#pragma once

#include <vector>

#include "framework/app/behaviour.h"

namespace engine {
class WorldFigure;
}

namespace Orvane {

class PlayerController;

// Whoever plays alone isn't alone in a rush: the two others of his party leap at the boss beside him.
class RushFriends : public BrindleBehaviour {
public:
    void Join(const Ref<PlayerController>& leader);
    Ref<engine::Entity> Strike();  // one after the other: who did; none if nobody is there
    void Leave();

protected:
    void OnUpdate() override;

private:
    std::vector<Ref<engine::WorldFigure>> Figures;

    Ref<PlayerController> _leader;
    float _since = 0;  // they joined
    std::size_t _strikes = 0;
};

}
