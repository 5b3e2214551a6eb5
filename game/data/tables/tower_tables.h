#pragma once

#include <memory>

#include "framework/records/record_object.h"
#include "game/data/tables/rows.h"

// Trial towers: an event has towers, a tower has floors, and a floor is a quest.
namespace Orvane::Models {

struct Quest;

// TWF: the floors.
struct TrialTowerFloor {
    std::string TowerId;
    int Floor = 0;
    std::string QuestID;
    std::string Hint;

    std::shared_ptr<const Quest> GetQuest() const;  // none unless the player may see it
};
struct TowerFloorCatalogue : Host::RecordObject {
    Rows<TrialTowerFloor, &TrialTowerFloor::TowerId> Floors;

    auto GetFloors(std::string_view towerId) const { return Floors.All(towerId); }
};

// TWR: the towers.
struct TrialTower {
    std::string ID;
    std::string GroupID;  // TWG
    int TowerNo = 0;      // from 1
    std::string Name;
    std::string StartDate;
    std::string EndDate;

    std::vector<TrialTowerFloor> GetFloors() const;
};
struct TowerCatalogue : Host::RecordObject {
    Rows<TrialTower, &TrialTower::ID, &TrialTower::GroupID> Towers;

    const TrialTower* GetTower(std::string_view towerId) const { return Towers.Find(towerId); }
    auto GetTowersByGroupID(std::string_view groupId) const { return Towers.All<&TrialTower::GroupID>(groupId); }
};

// TWG: the tower events.
struct TrialTowerEvent {
    std::string ID;  // the EventID of its EVN row
    std::string EventID;
    std::string ResourceID;
    std::string StartReceiveDate;  // as written; the services send prizes whenever a player returns after a season
    std::string EndReceiveDate;

    std::string EventBannerName() const { return "event_homeicon_" + ResourceID + ".png"; }
    std::string EventTopBackgroundName() const { return "event_bg_" + ResourceID + ".png"; }
    std::vector<TrialTower> GetTowers() const;
};
struct TowerGroupCatalogue : Host::RecordObject {
    Rows<TrialTowerEvent, &TrialTowerEvent::ID> Events;

    const TrialTowerEvent* GetEvent(std::string_view eventId) const { return Events.Find(eventId); }
};

}
