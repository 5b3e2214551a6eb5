/*
 * Numbers the rarities from 1 upwards, so 0 is none of them.
 */
#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(Rarity, R = 1, SR = 2, SSR = 3)

}
