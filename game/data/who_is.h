#pragma once

#include <string>

namespace Orvane {

// A boss who comes stronger on another day has another id, but is the same neighbour. What is his own, whether lines,
// habits or what one remembers of him, goes by this beginning of it.
inline std::string WhoIs(const std::string& bossID) { return bossID.substr(0, 7); }

}
