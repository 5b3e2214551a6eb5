/*
 * Counts the blows of one knock back and announces its start, each blow and its end; the arc
 * supplies the flight's numbers from shared settings.
 */
#include "game/enemies/knock_back_manager.h"

#include <algorithm>

#include "engine/app/content.h"
#include "engine/app/engine.h"

namespace Orvane {

FIELDS(KnockBackCalculator, KnockbackWaitTime, KnockBackSpeed, KnockBackMaxDistance, KnockBackMaxJumpPower, FallSpeed)
FIELDS(KnockBackManager, DefaultDistance)

const KnockBackCalculator& KnockBackCalculator::Instance()
{
    struct Loaded {
        const KnockBackCalculator& one = Settings<KnockBackCalculator>("Configurations/KnockBackSettings");
    };
    return Own<Loaded>().one;
}

float KnockBackArc::Step(float seconds)
{
    const auto& settings = KnockBackCalculator::Instance();
    // Falling is capped: with a jump of 10 and a FallSpeed of 20, it peaks after 0.5 seconds and
    // sinks no faster than 20.
    SpeedY = std::max(SpeedY - settings.FallSpeed * seconds, -settings.FallSpeed);
    return settings.KnockBackSpeed * seconds;
}

void KnockBackManager::KnockBack()
{
    ++_totalKnockBackHitCount;
    if (!std::exchange(_isKnockBacking, true)) _startWaitKnockBackEvent.OnNext();
    _startKnockBackEvent.OnNext({DefaultDistance, _totalKnockBackHitCount});
}

void KnockBackManager::Complete()
{
    // Cleared before the event, so listeners already find it standing.
    _isKnockBacking = false;
    _endKnockBackEvent.OnNext();
    _totalKnockBackHitCount = 0;
}

}
