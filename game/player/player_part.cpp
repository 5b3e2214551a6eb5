#include "game/player/player_part.h"

#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PlayerPart, Player)

RunCoordinator& PlayerPart::Run() { return RunCoordinator::Instance(); }

}
