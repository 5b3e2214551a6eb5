#pragma once

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// Fetches what the selected quest's stage shows while the server is asked and the screen closes. Letting go of it ends
// what is still on its way.
class InGameStageLoader {
public:
    Stream<Unit> LoadStage();  // begins at once; yields when all is there

private:
    Life _loading;
};

}
