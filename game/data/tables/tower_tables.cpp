#include "game/data/tables/tower_tables.h"

#include "game/data/gv.h"
#include "game/data/master_helper.h"
#include "game/data/models/quest.h"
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
FIELDS(TrialTowerFloor, TowerId, Floor, QuestID, Hint)

std::vector<TrialTower> TrialTowerEvent::GetTowers() const
{
    const auto catalogue = MasterHelper::GetMaster<TowerCatalogue>("TWRCatalogue");
    const auto mine = catalogue->GetTowersByGroupID(ID);
    return {mine.begin(), mine.end()};
}

std::vector<TrialTowerFloor> TrialTower::GetFloors() const
{
    const auto catalogue = MasterHelper::GetMaster<TowerFloorCatalogue>("TWFCatalogue");
    const auto mine = catalogue->GetFloors(ID);
    return {mine.begin(), mine.end()};
}

std::shared_ptr<const Quest> TrialTowerFloor::GetQuest() const
{
    for (const auto& quest : gv::Instance().QuestList()) {
        if (quest->ID == QuestID) return quest;
    }
    return nullptr;
}

}
