#pragma once

#include "framework/core/random.h"

namespace Orvane {

// Chances are whole ten-thousandths. 0 never comes true, and from 9999 on it always does.
inline bool PassesLottery(int successRate) { return successRate >= Random::Next(1, 10000); }

}
