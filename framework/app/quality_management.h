#pragma once

#include "framework/names.h"

namespace Brindle::Host::QualityManagement {

// Gives back to the device what was freed, which it counts against the game until then. For the moments between heavy
// scenes: it may take some milliseconds.
void Refresh();

}
