#pragma once

#include "framework/clock/chrono.h"

// A clock set by a public time server. The game's rules don't use it.
namespace Brindle::GlobalChrono {

// Sets it now and every hour, if a time server is set.
void Start();
Brindle::Chrono& Chrono();

}
