#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

// When a section of the course is over.
ENUM(ClearType, None = 0, Distance = 1, DefeatBoss = 2, BlockCount = 3, Bonus = 4)

}
