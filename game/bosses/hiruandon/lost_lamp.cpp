/*
 * Rolls a lamp towards its target lane and sizes it by the light time it has gathered. Drop starts
 * it anew on a lane, and Move advances both by one frame's time.
 */
#include "game/bosses/hiruandon/lost_lamp.h"

#include <cmath>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/bosses/hiruandon/shine_action.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(LostLamp, Lamp, Pool, Rolling, GrowTime, Ahead)

void LostLamp::Drop(int lane)
{
    _lane = lane;
    _at = static_cast<float>(lane);
    _grown = 0;
}

void LostLamp::Move(const LaneMovement& owner, int litLane)
{
    constexpr float rolling = 3, high = 4;  // lanes in a second, and units
    const auto there = static_cast<float>(_lane);
    _at = MoveTowards(_at, there, rolling * Time().delta);
    const auto spot = SpotOnLane(owner, RunCoordinator::Instance().BasePosition() + Ahead, _at);
    if (spot) Place().SetWorldPosition(*spot);
    Pool->Lamp = Place().WorldPosition() + Vector3::Up * high;
    Self().SetActive(true);
    Rolling->SetActive(_at != there);

    constexpr float growing = 1, shrinking = -0.5f, least = 0.6f, most = 1.5f;
    // Between two lanes the nearest counts: at 1.4 that is lane 1, at 1.6 lane 2.
    const bool isLit = litLane == static_cast<int>(std::lround(_at));
    // With GrowTime at 0.8 it is full after 0.8 seconds with somebody there, and needs 1.6 without
    // to lose it all.
    _grown = Clamp01(_grown + (isLit ? growing : shrinking) * Time().delta / GrowTime);
    const float size = Lerp(least, most, _grown);
    Lamp->place.scale = {size, size, 1};
}

}
