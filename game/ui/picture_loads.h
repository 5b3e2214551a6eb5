#pragma once

#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "framework/names.h"

// What a screen loads before it shows. Whatever can't be had shows its own error there, and must not keep the player
// from the screen.
namespace Orvane {

Stream<Unit> Forgiving(const Stream<Unit>& load);
Stream<Unit> Pictures(const std::vector<std::string>& addresses);  // all at once; empty addresses don't count

}
