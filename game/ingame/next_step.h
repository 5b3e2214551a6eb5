#pragma once

#include <optional>

#include "engine/object/object.h"
#include "engine/rx/subscription.h"
#include "game/run/in_game_events.h"

namespace Orvane {

class EnemyController;
class PlayerController;
class WeaknessPoint;

// One on the road, whom the party will meet in a moment. No boss.
Ref<EnemyController> MeetsSoon(float within);

// What a practised player would do next before a boss, for whoever is new to it.

bool LeadsIntoRed(const PlayerController& party, InGameEvents::InputDirection way);

// Out of red ground, if one step is enough: best of all back, where he isn't out of the fight.
std::optional<InGameEvents::InputDirection> StepOffRed(const PlayerController& party);

// To a boss's shields: onto the lane of one, then forward. There its blows come by themselves.
struct ShieldWay {
    Ref<WeaknessPoint> Shield;                         // the nearest that stands; none: they are down
    std::optional<InGameEvents::InputDirection> Next;  // none: it is there
};
ShieldWay WayToShield(const PlayerController& party);

// One swipe up leads all the way to the shield ahead, also from behind. Any other gesture ends that.
Subscription DashOnToShields(PlayerController& party);

}
