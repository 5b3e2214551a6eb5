#pragma once

#include <string>
#include <vector>

#include "engine/core/function.h"

namespace engine {

// Starts a program of the device with these arguments, which no shell reads. It goes on by itself; `failed` is called
// on the way if there is no such program, or if it soon gives up.
void StartOutside(std::vector<std::string> command, Function<void()> failed = {});

}
