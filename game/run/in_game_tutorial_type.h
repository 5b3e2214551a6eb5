#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

// What the first run explains.
ENUM(InGameTutorialType, LaneChange = 0, Jump = 1, Jump2 = 2, Attack = 3, Lift = 4, Throw = 5, BossDash = 6,
     BossShield = 7, BossBrake = 8, BossEndure = 9, BossRush = 10, BossAromaThrow = 11, BossChance = 12, BossAroma = 13,
     BossRushStart = 14)

}
