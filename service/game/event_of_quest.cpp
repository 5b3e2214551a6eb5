/*
 * Finds the event a quest belongs to and the bonus that a character brings in it. An event must
 * have been running when the quest was started and must not have closed by now, so a run begun
 * shortly before the end can still count. Which table links quest and event depends on the event's
 * type.
 */
#include "service/game/event_of_quest.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/tables/tower_tables.h"
#include "game/rules/game_time.h"
#include "service/game/period.h"

namespace service {

namespace {

// The row lists its quests separated by commas. Whole parts are compared, so "q1" isn't found in
// "q10,q11"; a missing row has no quests.
bool HasQuest(const auto* row, const std::string& questID)
{
    return row && std::ranges::count(Split(row->QuestID, ","), questID) > 0;
}

// For a trial tower the event's ID names a group of towers, and the quest may be on any floor of
// any of them.
bool HasFloor(Call& call, const std::string& group, const std::string& questID)
{
    const auto& floors = call.Table<Models::TowerFloorCatalogue>();
    return std::ranges::any_of(call.Table<Models::TowerCatalogue>().GetTowersByGroupID(group), [&](const auto& tower) {
        return std::ranges::any_of(floors.GetFloors(tower.ID),
                                   [&](const auto& floor) { return floor.QuestID == questID; });
    });
}

bool HasQuest(Call& call, const EventRow& event, const std::string& questID)
{
    switch (event.EventType) {
        case Models::GameEventType::TreasureHunter:
            return HasQuest(call.Table<Models::TreasureHunterEventCatalogue>().GetMaster(event.EventID), questID);
        case Models::GameEventType::Challenge:
            return HasQuest(call.Table<Models::ChallengeEventCatalogue>().GetMaster(event.EventID), questID);
        case Models::GameEventType::BossBattle:
            return HasQuest(call.Table<Models::BossBattleEventCatalogue>().GetMaster(event.EventID), questID);
        case Models::GameEventType::TrialTower:
            return HasFloor(call, event.EventID, questID);
    }
    return false;
}

}

// The extra hour is added before the next day is sought: an end at 23:30 is looked up as 00:30 of
// the following date. An event whose end can't be read never closes.
DateTime ClosingOf(const EventRow& event)
{
    DateTime end;
    return DateTime::TryParse(event.AchievableEndDate, end) ? Rules::NextDay(end.AddHours(1)) : DateTime::MaxValue;
}

// If several events fit, the first in table order wins. The result points into the table and is
// null if none fits.
const EventRow* EventOf(Call& call, const std::string& questID, DateTime start)
{
    for (const auto& event : call.Table<Models::EventMasterCatalogue>().DataList) {
        if (!IsRunning(event.ID, event.StartDate, event.AchievableEndDate, start)) continue;
        if (call.Now < ClosingOf(event) && HasQuest(call, event, questID)) return &event;
    }
    return nullptr;
}

int BonusPercent(const EventRow& event, const std::string& characterID)
{
    const auto ids = Split(event.EventBonusCharaIDs, ",");
    const auto values = Split(event.EventBonusEffectValues, ",");
    const auto place = static_cast<std::size_t>(std::ranges::find(ids, characterID) - ids.begin());
    int percent = 0;
    // IDs and values belong together by position. With "a,b,c" and "10,20", b gets 20, while c at
    // place 2 has no value and gets 0. An unknown character's place is the number of IDs, which
    // fails the same check.
    if (place < std::min(ids.size(), values.size())) TryParseNumber(values[place], percent);
    return percent;
}

}
