#pragma once

#include "service/game/call.h"

namespace service {

// What begins anew with a day, a week or a month does so in the player's first call after that moment.
void RollDay(Call& call);

// True before the game's first day. What happened then would stay wrong when the clock is right again.
bool IsClockWrong(const Call& call);

// A start with a clock that was ahead leaves dates behind which would hold everything back until they have come.
void ForgetTheFuture(Call& call);

}
