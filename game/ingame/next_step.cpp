#include "game/ingame/next_step.h"

#include <cmath>

#include "engine/scenery/scenic.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/lane.h"
#include "game/run/warning_area.h"

namespace Orvane {

std::optional<InGameEvents::InputDirection> StepOffRed(const PlayerController& party)
{
    using enum InGameEvents::InputDirection;
    constexpr float line = 2;
    constexpr int lastLane = 3;
    const Vector3 at = ShownPlace(party.Self());
    const struct {
        InGameEvents::InputDirection way;
        Vector3 to;
        bool isOpen;
    } steps[] = {{Down, {0, 0, -line}, party.CurrentLineIndex() > -1},
                 {Up, {0, 0, line}, party.CurrentLineIndex() < 1},
                 {Left, {-LaneWidth, 0, 0}, party.CurrentLaneIndex() > 0},
                 {Right, {LaneWidth, 0, 0}, party.CurrentLaneIndex() < lastLane}};
    for (const auto& [way, to, isOpen] : steps) {
        if (isOpen && !WarningArea::LiesAt(at + to)) return way;
    }
    return {};
}

Ref<EnemyController> MeetsSoon(float within)
{
    constexpr float near = 4;
    Ref<EnemyController> next;
    float least = within;
    for (const auto& enemy : EnemyManager::Instance().EnemyList()) {
        const float ahead = enemy->Place().WorldPosition().z;
        if (enemy->IsBoss() || enemy->IsDead() || ahead < near || ahead > least) continue;
        next = enemy;
        least = ahead;
    }
    return next;
}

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
