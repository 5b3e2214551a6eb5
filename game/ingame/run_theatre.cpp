#include "game/ingame/run_theatre.h"

#include "engine/animation/timeline.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/environment.h"

namespace Orvane {

FIELDS(RunTheatre, Sun, WorldBend, PauseCamera, DollyCamera, FarewellCamera, ComfortCamera, StartDirection,
       BossAngerDownDirection, StartEffect, ClearStage)

}
