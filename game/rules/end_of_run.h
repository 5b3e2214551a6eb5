#pragma once

#include <string>

namespace Orvane::Rules {

// The id of the request that tells of a run's end names the one that began it. So a report closes its own run and no
// later one, whenever it comes. One under any other id means the run that is open.
inline std::string EndOf(const std::string& idOfStart) { return "end of " + idOfStart; }

}
