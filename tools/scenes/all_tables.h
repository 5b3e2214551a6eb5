#pragma once

#include "engine/rx/stream.h"

namespace tools {

// All that the game knows, for a scene that nobody enters through the title. One unit when it is there.
engine::Stream<engine::Unit> LoadAllTables();

}
