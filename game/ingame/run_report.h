#pragma once

#include "game/ingame/run_finish.h"

namespace Orvane {

class RunCoordinator;

// What happened in a run, as the server is told.
RunEnd ReportOf(const RunCoordinator& run);

}
