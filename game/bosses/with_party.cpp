#include <cmath>

#include "framework/app/behaviour.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/lane.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Goes wherever the own party goes: with its hero, as a hat does, or on the lane to which he is stepping.
class WithParty final : public BrindleBehaviour {
private:
    void OnEnable() override { Follow(); }
    void OnLateUpdate() override { Follow(); }
    void Follow();

    Vector3 Offset;
    bool IsOnLane = false;
};

FIELDS(WithParty, Offset, IsOnLane)

void WithParty::Follow()
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party) return;
    Vector3 at = party->CurrentCharacter().Place().WorldPosition();
    constexpr float lane = LaneWidth;
    if (IsOnLane) at.x = (std::floor(party->LaneMovement().CurrentCoord().x / lane) + 0.5f) * lane;
    Place().SetWorldPosition(at + Offset);
}

}
