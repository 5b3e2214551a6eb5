#pragma once

#include "game/state/gv.h"

namespace Orvane {

// The newcomer's, which teaches him. Who has never seen a skill sees it before a boss as great as on the road.
inline bool IsFirstRun() { return gv::Instance().CurrentUser.Status.TutorialStep == TutorialStep::Run; }

}
