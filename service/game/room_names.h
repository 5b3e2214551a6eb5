#pragma once

#include <functional>
#include <string>

#include "service/rooms/room_hub.h"

namespace service {

// Covers the names that others may not read, whoever has made the game that sends them.
Proofreader CoverNames(std::function<bool(const std::string& name)> mayBeRead);

}
