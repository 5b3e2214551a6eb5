#pragma once

#include "engine/core/date_time.h"
#include "engine/rx/flow.h"
#include "framework/names.h"

namespace Orvane {

namespace Models {
struct EventCatalogue;
}

// All that the game knows before its home screen opens: the tables, and what they mean for this player today. The
// loading overlay tells what is on its way.
namespace GameData {

Flow<Unit> Load();

void FindEvents(const Models::EventCatalogue& all, DateTime now);  // which run, and when the next one begins

}

}
