#pragma once

#include "service/game/call.h"

namespace service {

// What begins anew with a day, a week or a month does so in the player's first call after that moment.
void RollDay(Call& call);

}
