#pragma once

#include <string>

#include "engine/core/date_time.h"
#include "service/names.h"

namespace service {

// Whether a row of a table counts now. Both ends belong to its time; an empty one or "None" leaves that side open. A
// row with damaged or exchanged dates never counts, and is logged.
bool IsRunning(const std::string& id, const std::string& start, const std::string& end, DateTime now);

}
