/*
 * Finds the quests that a team is offered for an event. Treasure hunts and towers carry no quests
 * in the EventQuest handed in, so they are looked up in the running event of that kind, while a
 * boss battle already has its own. The walk over the floors of open towers serves two ends:
 * collecting their quests and telling which tower a quest belongs to.
 */
#include "game/quest/team_quest_list.h"

#include <algorithm>

#include "game/data/helpers/orvane_date_time.h"
#include "game/data/models/event.h"
#include "game/data/tables/tower_tables.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(TeamQuestList, BASE(NormalQuestList))

namespace {

// A tower without a date is always open.
bool IsOpen(const Models::TrialTower& tower, DateTime now)
{
    DateTime start = DateTime::MinValue, end = DateTime::MaxValue;
    DateTime::TryParse(tower.StartDate, start);
    DateTime::TryParse(tower.EndDate, end);
    return start <= now && now <= end;
}

// Gives the first event of this kind that is running, or null. Both ends belong to the period, and
// the time is taken once, so all events are measured against the same moment.
std::shared_ptr<const Models::GameEvent> RunningEvent(Models::GameEventType type)
{
    const auto isIt = [type, now = OrvaneDateTime::Now()](const auto& event) {
        return event->EventType == type && event->StartDate <= now && now <= event->AchievableEndDate;
    };
    const auto& events = gv::Instance().CurrentEvents;
    const auto found = std::ranges::find_if(events, isIt);
    return found == events.end() ? nullptr : *found;
}

// Goes tower by tower, so the floors of one tower follow each other. The team's menu depends on
// this when it sets a title above each tower. Without a running event nothing is visited.
template<class F> void VisitFloors(F visit)
{
    const auto event = RunningEvent(Models::GameEventType::TrialTower);
    const auto towers = event ? event->GetTrialTowerEvent() : nullptr;
    if (!towers) return;
    for (const auto& tower : towers->GetTowers()) {
        if (!IsOpen(tower, OrvaneDateTime::Now())) continue;
        for (const auto& floor : tower.GetFloors()) visit(tower, floor);
    }
}

}

std::string TeamQuestList::TowerOf(const Models::Quest& quest)
{
    std::string name;
    // Spares the walk over all floors for quests of other types.
    if (quest.Type != Models::QuestType::TrialTower) return name;
    VisitFloors([&](const auto& tower, const auto& floor) {
        // The walk doesn't stop at a match, so if several floors share a quest, the last tower
        // names it. A closed tower isn't visited and names none.
        if (floor.QuestID == quest.ID) name = tower.Name;
    });
    return name;
}

NormalQuestList::Quests TeamQuestList::QuestsOf(const Quest::Models::EventQuest& event) const
{
    using enum Models::GameEventType;
    Quests quests;
    switch (event.EventType) {
        case TreasureHunter:
            if (const auto running = RunningEvent(TreasureHunter)) {
                for (const auto& entry : running->TreasureHunterEvent.QuestData) {
                    if (auto quest = gv::Instance().GetQuestByID(entry.QuestID)) quests.push_back(std::move(quest));
                }
            }
            break;
        case TrialTower:
            VisitFloors([&](const auto&, const auto& floor) {
                if (auto quest = floor.GetQuest()) quests.push_back(std::move(quest));
            });
            break;
        case BossBattle:
            return event.Quests;
        case Challenge:  // is for one alone
            break;
    }
    return quests;
}

}
