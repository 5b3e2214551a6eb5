#pragma once

#include <vector>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// What the home screen shows first, loaded behind the change to it.
namespace HomeSceneLoader {

std::vector<Stream<Unit>> PreLoadHome();  // nothing is loaded before somebody subscribes

}

}
