#pragma once

#include "engine/core/date_time.h"
#include "framework/names.h"

namespace Orvane::OrvaneDateTime {

// The game's date and time, by which every rule goes: the account service's, shown as Japan's.
DateTime Now();

}
