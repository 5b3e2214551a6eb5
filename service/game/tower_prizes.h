#pragma once

#include "service/game/call.h"

namespace service {

// For the player's places in the rankings of trial towers, once they are given out: a mail for each ranking.
void SendTowerPrizes(Call& call);

}
