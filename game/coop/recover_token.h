#pragma once

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// Offers to fill up the tokens before a quest that costs more than there are. It runs `questStart` when the player goes
// on, with new tokens or without.
class IRecoverToken {
public:
    virtual ~IRecoverToken() = default;
    virtual Stream<Unit> Open(Function<Stream<Unit>()> questStart) = 0;
};

}
