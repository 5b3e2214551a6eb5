/*
 * Registers the messages of the first run as a table and names the columns of its rows.
 */
#include "game/data/tables/tutorial_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(InGameTutorial, BASE(Host::RecordObject), InGameTutorials)
static const Table<&InGameTutorial::InGameTutorials> inGameTutorials("IGTCatalogue");
FIELDS(InGameTutorialData, No, Description, DisplayFrameCount, Pause, Praise)

}
