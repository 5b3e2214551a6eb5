#pragma once

#include <optional>

#include "engine/object/object.h"
#include "game/run/in_game_events.h"

namespace Orvane {

class PlayerController;
class WeaknessPoint;

// How a party gets at a boss's shields: onto the lane of one, then forward. There its blows come by themselves.
struct ShieldWay {
    Ref<WeaknessPoint> Shield;                         // the nearest that stands; none: they are down
    std::optional<InGameEvents::InputDirection> Next;  // none: it is there
};
ShieldWay WayToShield(const PlayerController& party);

}
