#include <cmath>

#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// An arrow over a lane on which something good happens, until the party is there.
class Invitation final : public BrindleBehaviour {
private:
    void OnUpdate() override
    {
        const auto party = RunCoordinator::Instance().MyPlayer();
        const float away = party ? std::abs(party->Place().WorldPosition().x - Place().WorldPosition().x) : 0;
        Arrow->SetActive(away > LaneWidth / 2);
    }

    Ref<Entity> Arrow;
};

FIELDS(Invitation, Arrow)

}
