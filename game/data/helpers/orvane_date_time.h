#pragma once

#include "engine/core/date_time.h"
#include "framework/names.h"

namespace Orvane::OrvaneDateTime {

// Sets the clock as soon as somebody is logged in, and every hour after. Until then it stands in the year 1.
void Start();

// The game's date and time, by which every rule goes: the account service's, shown as Japan's.
DateTime Now();

}
