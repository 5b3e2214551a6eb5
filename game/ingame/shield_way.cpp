#include "game/ingame/shield_way.h"

#include <cmath>

#include "game/bosses/weakness_point.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/lane.h"

namespace Orvane {

ShieldWay WayToShield(const PlayerController& party)
{
    using enum InGameEvents::InputDirection;
    const float x = MiddleOfLane(party.CurrentLaneIndex());
    ShieldWay way;
    float least = 0;  // to the side
    for (const auto& shield : World::Current().FindAll<WeaknessPoint>(false)) {
        const float aside = shield->Place().WorldPosition().x - x;
        if (shield->IsBroken() || (way.Shield && std::abs(aside) >= std::abs(least))) continue;
        way.Shield = shield;
        least = aside;
    }
    if (!way.Shield) return way;
    if (std::abs(least) > LaneWidth / 2) {
        way.Next = least < 0 ? Left : Right;
    } else if (!party.CurrentCharacter().IsInAttackableRange(AttackRangeType::Front)) {
        way.Next = Up;
    }
    return way;
}

}
