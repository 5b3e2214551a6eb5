#pragma once

#include "framework/clock/chrono.h"

// A clock set by a public time server. The game's rules don't use it.
namespace Brindle::GlobalChrono {

// Sets it now and every hour. The server is a setting, "Configurations/ClockSettings"; without one nobody is asked.
void Start();
Brindle::Chrono& Chrono();

}
