#pragma once

#include "service/game/call.h"

namespace service {

void MoveIn(Call& call, const Resident& resident);    // fills the player who plays him
void TakePart(Call& call, const Resident& resident);  // in what is running now

}
