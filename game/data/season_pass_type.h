/*
 * Tells season passes apart; a zeroed value means Normal, not None.
 */
#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane::Models {

ENUM(SeasonPassType, Normal = 0, Event = 1, None = 2)

}
