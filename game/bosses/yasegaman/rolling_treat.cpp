/*
 * Carries a treat along its points by elapsed time: Roll sets the way and restarts the clock, and
 * each physics step works out the place from both until it is taken.
 */
#include "game/bosses/yasegaman/rolling_treat.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "game/enemies/attacks/attack_object.h"

namespace Orvane {

FIELDS(RollingTreat, BASE(Boon), Rigidbody, Collider)

void RollingTreat::Roll(std::vector<Vector3> way, float hopTime)
{
    _way = std::move(way);
    // Keeps the divisions by it away from zero.
    _hopTime = std::max(hopTime, 0.1f);
    _elapsed = 0;
    // The way needs at least one point.
    Rigidbody->PlaceAt(_way.front());
    PlaySFX(SpawnSFXParam, life);
}

void RollingTreat::OnPhysicsStep()
{
    constexpr float high = 0.8f;
    if (IsTaken()) return;
    _elapsed += Time().delta;
    // With three points and 0.5 seconds a hop, 0.7 gives hop 1.
    const std::size_t last = _way.size() - 1, hop = std::min(static_cast<std::size_t>(_elapsed / _hopTime), last);
    if (hop == last) {
        Rigidbody->MoveTo(_way.back());
        return FollowGround(*Rigidbody, *Collider);
    }
    const float share = std::fmod(_elapsed, _hopTime) / _hopTime;
    // The arc is 0 at both ends and 0.8 high halfway.
    Rigidbody->MoveTo(Lerp(_way[hop], _way[hop + 1], share) + Vector3::Up * (4 * high * share * (1 - share)));
}

}
