#include "game/data/tables/tower_tables.h"

namespace Orvane::Models {

FIELDS(TowerGroupCatalogue, BASE(Host::RecordObject), Events)
FIELDS(TrialTowerEvent, ID, EventID, ResourceID, StartReceiveDate, EndReceiveDate)

FIELDS(TowerCatalogue, BASE(Host::RecordObject), Towers)
FIELDS(TrialTower, ID, GroupID, TowerNo, Name, StartDate, EndDate)

FIELDS(TowerFloorCatalogue, BASE(Host::RecordObject), Floors)
FIELDS(TrialTowerFloor, TowerId, Floor, QuestID, Hint)

}
