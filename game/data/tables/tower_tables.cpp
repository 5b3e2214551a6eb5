/*
 * Registers the lists of tower events, towers and floors as tables and names their columns.
 */
#include "game/data/tables/tower_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(TowerGroupCatalogue, BASE(Host::RecordObject), Events)
static const Table<&TowerGroupCatalogue::Events> events("TWGCatalogue");
FIELDS(TrialTowerEvent, ID, EventID, ResourceID, StartReceiveDate, EndReceiveDate)

FIELDS(TowerCatalogue, BASE(Host::RecordObject), Towers)
static const Table<&TowerCatalogue::Towers> towers("TWRCatalogue");
FIELDS(TrialTower, ID, GroupID, TowerNo, Name, StartDate, EndDate)

FIELDS(TowerFloorCatalogue, BASE(Host::RecordObject), Floors)
static const Table<&TowerFloorCatalogue::Floors> floors("TWFCatalogue");
// A floor has no ID column, so the log names a bad one by its place in the table.
FIELDS(TrialTowerFloor, TowerId, Floor, QuestID, Hint)

}
