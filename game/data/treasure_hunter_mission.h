#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

// How the boss mission of a treasure hunt is won.
ENUM(TreasureHunterMission, SpecifiedBossHP = 0, SpecifiedMyHP = 1, DamageRush = 2)

// What has to be kept besides.
ENUM(TreasureHunterSubMission, NONE = 0, TimerCount = 1)

}
