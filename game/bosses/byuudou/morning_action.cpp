/*
 * Runs the attack while a timer lets go of the handed-in shield shortly after the hit time.
 */
#include "game/bosses/byuudou/morning_action.h"

#include "engine/rx/time.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"

namespace Orvane {

FIELDS(MorningAction, BASE(LineAttackAction), Lessons)

Flow<Unit> MorningAction::Wake(Scoped spared)
{
    constexpr float landed = 0.25f;
    const auto open = After(Times().StartHitTime + landed, [&spared] { spared = {}; });
    // Ends with the coroutine, so the timer cannot outlive spared.
    const Scoped opening(open.Subscribe([](Unit) {}));
    co_await Perform(*this);
}

}
