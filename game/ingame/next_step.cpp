/*
 * Works out the next sensible move from the party's lane and line, the red ground and the shields.
 * StepOf turns a swipe into a distance in the world, which LeadsIntoRed tests and StepOffRed tries
 * in each open direction. DashOnToShields joins these to the run's SwipeEvent: it both listens to
 * that event and sends it, so one swipe can lead to the next.
 */
#include "game/ingame/next_step.h"

#include <cmath>
#include <memory>

#include "engine/rx/time.h"
#include "engine/scenery/scenic.h"
#include "game/bosses/weakness_point.h"
#include "game/combat/state_manager.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/lane.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

namespace {

Vector3 StepOf(InGameEvents::InputDirection way)
{
    using enum InGameEvents::InputDirection;
    constexpr float line = 2;  // from one to the next
    return way == Left    ? Vector3{-LaneWidth, 0, 0}
           : way == Right ? Vector3{LaneWidth, 0, 0}
                          : Vector3{0, 0, way == Up ? line : -line};
}

}

bool LeadsIntoRed(const PlayerController& party, InGameEvents::InputDirection way)
{
    return WarningArea::LiesAt(ShownPlace(party.Self()) + StepOf(way));
}

std::optional<InGameEvents::InputDirection> StepOffRed(const PlayerController& party)
{
    using enum InGameEvents::InputDirection;
    constexpr int lastLane = 3;
    // The order is the order of preference, as the first open step onto clear ground wins. Lines
    // go from -1 to 1 and lanes from 0 to 3; a step beyond them is closed.
    const struct {
        InGameEvents::InputDirection way;
        bool isOpen;
    } steps[] = {{Down, party.CurrentLineIndex() > -1},
                 {Up, party.CurrentLineIndex() < 1},
                 {Left, party.CurrentLaneIndex() > 0},
                 {Right, party.CurrentLaneIndex() < lastLane}};
    for (const auto& [way, isOpen] : steps) {
        if (isOpen && !LeadsIntoRed(party, way)) return way;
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
        // The limit shrinks with each find, which leaves the nearest. Within 20, enemies at 12, 15
        // and 8 give first 12, then skip 15, then take 8. Whoever is nearer than 4 is left out.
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
    // More than half a lane aside means another lane, so the way goes sideways first. Within the
    // lane it goes up until the front attack reaches; then Next stays empty.
    if (std::abs(least) > LaneWidth / 2) {
        way.Next = least < 0 ? Left : Right;
    } else if (!party.CurrentCharacter().IsInAttackableRange(AttackRangeType::Front)) {
        way.Next = Up;
    }
    return way;
}

Subscription DashOnToShields(PlayerController& party)
{
    constexpr float aDash = 0.45f;
    auto& run = RunCoordinator::Instance();
    const auto going = std::make_shared<SerialSubscription>();
    const auto goOn = [&run, party = Ref<PlayerController>(&party)](std::int64_t) {
        // The timer fires later, so the party, its control and the way to the shield are all asked
        // again.
        if (!party || !party->CanControl() || WayToShield(*party).Next != InGameEvents::InputDirection::Up) return;
        const bool isConfused = party->GetStateManager().IsConfusion(*party->CurrentStatus().Value());
        const bool isSafe = !LeadsIntoRed(*party, InGameEvents::InputDirection::Up);
        if (party->CurrentLineIndex() < 1 && isSafe && !isConfused) {
            run.Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Up);
        }
    };
    return run.Events.SwipeEvent.Subscribe([&run, going, goOn](InGameEvents::InputDirection way) {
        // Each swipe up before a boss starts a new wait, and goOn's own swipe does the same, until
        // its conditions fail. From line -1, the player's swipe leads to 0 and a timed one to 1,
        // where it ends. Another direction puts an empty subscription in place of the wait.
        const bool leads = way == InGameEvents::InputDirection::Up && run.IsBossBattle.Value();
        *going = leads ? Timer(aDash).Subscribe(goOn) : Subscription();
    });
}

}
