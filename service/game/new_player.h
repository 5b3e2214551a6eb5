#pragma once

#include "service/game/call.h"

namespace service {

void Begin(Call& call, TutorialStep step);  // fills the player who has just arrived
void GiveStartGift(Call& call);             // once, when the tutorial lies behind him

}
