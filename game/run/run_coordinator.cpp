#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(RunCoordinator)

}
