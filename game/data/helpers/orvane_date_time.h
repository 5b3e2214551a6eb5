#pragma once

#include "engine/core/date_time.h"
#include "framework/names.h"

namespace Orvane::OrvaneDateTime {

// The game's date and time, by which every rule goes: the account service's, shown as Japan's. Until somebody is logged
// in it stands in the year 1.
DateTime Now();

}
