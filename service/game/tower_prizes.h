#pragma once

#include "service/game/call.h"

namespace service {

// For the player's places in the rankings of trial towers that have closed since he was last here: a mail for each.
void SendTowerPrizes(Call& call);

}
