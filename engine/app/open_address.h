#pragma once

#include <string>

#include "engine/core/function.h"

namespace engine {

// Shows a page or the device's store outside the game. Only http, https and market addresses are opened: others could
// make the device do anything. False if it wasn't. `failed` is called if nothing on the device knows the address.
bool OpenAddress(const std::string& address, Function<void()> failed = {});

void SetAddressOpener(Function<void(const std::string&)> opener);  // for tests; none brings the device's own back

}
