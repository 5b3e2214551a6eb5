#pragma once

#include "service/game/call.h"

namespace service {

// What begins anew with a day, a week or a month does so in the player's first call after that moment.
void RollDay(Call& call);

// A start with a clock that was ahead leaves dates behind which would hold everything back until they have come.
void ForgetTheFuture(Call& call);

}
