/*
 * Turns the last enabling or disabling into a share that slides up to 1 or back to 0 within a
 * quarter second.
 */
#include "game/bosses/needs_room.h"

#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(NeedsRoom)

namespace {

struct RoomAbove {
    bool isNeeded = false;
    double since = -1;  // on the game's clock
};

}

void NeedsRoom::OnEnable() { Own<RoomAbove>() = {true, Time().game}; }
void NeedsRoom::OnDisable() { Own<RoomAbove>() = {false, Time().game}; }

float NeedsRoom::Share()
{
    constexpr double moving = 0.25;
    const auto& room = Own<RoomAbove>();
    const float share = Clamp01(static_cast<float>((Time().game - room.since) / moving));
    // Until the first switch, since is -1 and the share 0.
    return room.since < 0 ? 0 : room.isNeeded ? share : 1 - share;
}

}
