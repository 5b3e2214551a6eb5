#pragma once

#include <optional>

#include "framework/names.h"

namespace Orvane {

class PlayerController;

// When one jump clears what lies next on a party's lane: thorns, a ditch, a ledge, or a wave that comes over all of the
// ground.
struct LeapAhead {
    float From = 0, Until = 0;  // seconds from now: the first moment to take off, and the last
    float Best() const;         // leaves most room for thumbs, which are more often late than early
};
std::optional<LeapAhead> FindLeap(const PlayerController& party);

}
