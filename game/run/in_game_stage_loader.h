#pragma once

#include <memory>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

class InGameLoader;

// Fetches the selected quest's course while the server is asked and the screen closes, so that the run's own loader
// finds it there. Letting go of it ends what is still on its way.
class InGameStageLoader {
public:
    InGameStageLoader();
    ~InGameStageLoader();
    Stream<Unit> LoadStage();  // begins at once; yields when all is there

private:
    std::unique_ptr<InGameLoader> _course;
};

}
