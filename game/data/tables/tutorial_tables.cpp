#include "game/data/tables/tutorial_tables.h"

namespace Orvane::Models {

FIELDS(InGameTutorial, BASE(Host::RecordObject), InGameTutorials)
FIELDS(InGameTutorialData, No, Description, DisplayFrameCount, Pause)

}
