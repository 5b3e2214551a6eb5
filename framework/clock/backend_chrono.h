#pragma once

#include "engine/core/date_time.h"
#include "framework/names.h"

namespace Brindle {

// The time of the account service: what it answered last, and what has passed on the engine's clock since.
namespace BackendChrono {

void Reset(DateTime answer);
DateTime UtcNow();  // the year 1 before the first answer
inline DateTime Now() { return UtcNow().ToLocalTime(); }

}

}
