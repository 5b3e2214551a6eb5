/*
 * Answers whether a quest is open, unlocked or cleared, and chooses the one the player is offered.
 * The answers combine the master tables, which must be loaded, with the player's records in gv.
 * SelectNewQuest takes the foremost open quest, walks back from it through SelectUnlockedQuest and
 * QuestBefore until one is unlocked, and hands that to SelectQuest, which sets the stage and event
 * along with it. IsQuestClear asks for any win ever, whereas IsClearQuest and IsQuestReOpen count
 * from the present opening.
 */
#include "game/quest/quest_helper.h"

#include <algorithm>

#include "engine/app/preferences.h"
#include "engine/core/exception.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_helper.h"
#include "game/data/master_loader.h"
#include "game/data/models/enemy.h"
#include "game/data/models/event.h"
#include "game/data/models/stage.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/tables/tower_tables.h"
#include "game/quest/tutorial_settings.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane::QuestHelper {

namespace {

// For ids that other tables refer to: a gap in the data ends in an exception naming the id, so
// callers needn't check for null.
template<class T> std::shared_ptr<const T> Need(const std::string& id)
{
    auto model = MasterLoader::GetMaster<T>(id);
    if (!model) throw KeyNotFoundException(id);
    return model;
}

// The pointer leads into the records in gv, so use it at once and don't keep it. Null means there
// is no record; a record by itself doesn't mean a win.
const UserQuestRecord* RecordOf(const std::string& questID)
{
    const auto& records = gv::Instance().CurrentUser.Quest.QuestRecords;
    const auto found = records.find(questID);
    return found == records.end() ? nullptr : &found->second;
}

// Since when it is open this time. The floors of a tower come back with each of its seasons.
DateTime OpenSince(const Models::Quest& quest)
{
    const auto season = quest.Type == Models::QuestType::TrialTower ? gv::Instance().CurrentTrialTowerEvent() : nullptr;
    // For a tower floor open since day 1 in a season that began on day 60 this gives day 60.
    // Without a season the quest's own start counts.
    return season ? std::max(season->StartDate, quest.GetStartDate) : quest.GetStartDate;
}

template<class Event> bool HasQuest(const Event& event, const std::string& questID)
{
    return std::ranges::count(event.QuestData, questID, &Models::EventQuest::QuestID) > 0;
}

bool IsOnATower(const Models::GameEvent& event, const std::string& questID)
{
    const auto towers = event.GetTrialTowerEvent();
    if (!towers) return false;
    for (const auto& tower : towers->GetTowers()) {
        const auto floors = tower.GetFloors();
        if (std::ranges::count(floors, questID, &Models::TrialTowerFloor::QuestID) > 0) return true;
    }
    return false;
}

// The foremost that passes; the table's order decides between equals.
template<class Test> Models::QuestPtr Foremost(const Models::QuestCatalogue& master, Test test)
{
    Models::QuestPtr best;
    for (const auto& quest : master.Quests) {
        // Priority is compared first, so the test runs just for a quest that would take the lead
        // and must not rely on seeing them all.
        if ((!best || quest->Priority > best->Priority) && test(*quest)) best = quest;
    }
    if (!best) throw InvalidOperationException("No quest is open to the player.");
    return best;
}

// One step back from a locked quest.
Models::QuestPtr QuestBefore(const Models::QuestCatalogue& master, const Models::Quest& quest, DateTime now)
{
    // Such a quest is locked by level alone, so the next lower priority steps in. From 30, with 10
    // and 20 open as well, it goes to 20. The comparison is strict, or the quest could find itself
    // again.
    if (quest.ReleaseConditionQuest == "None") {
        return Foremost(master, [&](const Models::Quest& other) {
            return other.Priority < quest.Priority && QuestIsInTimeAndNotTutotail(other, now);
        });
    }
    const auto before = master.GetQuest(quest.ReleaseConditionQuest);
    if (before && QuestIsInTimeAndNotTutotail(*before, now)) return before;
    throw InvalidOperationException("The quest before " + quest.ID + " isn't open.");
}

}

bool IsQuestUnlocked(const Models::Quest& quest)
{
    // A win in any earlier opening is enough for the quest before, so a new tower season doesn't
    // lock what follows.
    return gv::Instance().CurrentUser.Status.LV >= quest.ReleaseConditionLevel &&
           (quest.ReleaseConditionQuest == "None" || IsQuestClear(quest.ReleaseConditionQuest));
}

bool IsQuestClear(const std::string& questID)
{
    const auto* record = RecordOf(questID);
    return record && record->ClearCount > 0;
}

bool IsQuestReOpen(const Models::Quest& quest)
{
    const auto* record = RecordOf(quest.ID);
    if (!record) return false;
    const auto cleared = record->ParseLatestSuccededTimeStamp();
    // MinValue stands for no win yet. It is earlier than any opening, so without the first check a
    // quest that was never won would count as open again.
    return cleared != DateTime::MinValue && cleared < OpenSince(quest);
}

bool IsClearQuest(const Models::Quest& quest)
{
    const auto* record = RecordOf(quest.ID);
    // A floor won on day 40 isn't clear in a season that began on day 60, though IsQuestClear
    // still says yes; IsQuestReOpen is true for it then.
    return record && record->ParseLatestSuccededTimeStamp() > OpenSince(quest);
}

bool QuestIsInTimeAndNotTutotail(const Models::Quest& quest, DateTime now)
{
    // Both ends count as open, and the tutorial's quest is left out at any time.
    return quest.GetStartDate <= now && now <= quest.GetEndDate && quest.ID != TutorialSettings::GetQuestID();
}

Stream<bool> MayStart()
{
    // CombineLatest gives nothing until both sides have spoken, then a new answer whenever one of
    // them changes.
    return CombineLatest<bool, bool>(MenuTransitionController::MayLeaveHome(), SessionManager::Instance().IsHost())
        .Map([](const auto& both) { return std::get<0>(both) && std::get<1>(both); });
}

bool IsOfEvent(const Models::Quest& quest, const Models::GameEvent& event)
{
    switch (event.EventType) {
        case Models::GameEventType::TreasureHunter:
            return HasQuest(event.TreasureHunterEvent, quest.ID);
        case Models::GameEventType::Challenge:
            return HasQuest(event.ChallengeEvent, quest.ID);
        case Models::GameEventType::BossBattle:
            return HasQuest(event.BossBattleEvent, quest.ID);
        case Models::GameEventType::TrialTower:
            return IsOnATower(event, quest.ID);
    }
    return false;
}

std::vector<std::shared_ptr<const Models::Enemy>> BossesOf(const Models::Quest& quest)
{
    std::vector<std::shared_ptr<const Models::Enemy>> bosses;
    for (const auto& id : Need<Models::Stage>(quest.StageID)->SectionIDs) {
        const auto section = Need<Models::Section>(id);
        // Value01 is taken for an enemy's id under this condition alone. Bosses come in the order
        // of the sections, and one that ends two sections is listed twice.
        if (section->Conditions == ClearType::DefeatBoss) bosses.push_back(Need<Models::Enemy>(section->Value01));
    }
    return bosses;
}

void SelectQuest(const Models::QuestPtr& quest)
{
    auto& state = gv::Instance();
    state.SelectedQuest = quest;
    // Null clears the selected quest but leaves the stage and the event as they were.
    if (!quest) return;
    state.SelectedStage = MasterLoader::GetMaster<Models::Stage>(quest->StageID);
    const auto isItsEvent = [&](const auto& event) { return event && IsOfEvent(*quest, *event); };
    const auto its = std::ranges::find_if(state.CurrentEvents, isItsEvent);
    // An event that has the quest stays current even if another one in the list has it too. If
    // none has it, the current event isn't touched.
    if (!isItsEvent(state.CurrentEvent) && its != state.CurrentEvents.end()) state.CurrentEvent = *its;
}

Stream<Unit> SelectNewQuest()
{
    return Defer([] {
        auto& state = gv::Instance();
        const auto now = OrvaneDateTime::Now();
        const auto& selected = state.SelectedQuest;
        // A selection that is still open is kept as it is: nothing is looked up or saved, and
        // whether it is unlocked isn't asked.
        if (selected && selected->GetStartDate <= now && now <= selected->GetEndDate) return ReturnUnit();

        const auto master = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue");
        if (!master) throw InvalidOperationException("The quests are not loaded.");
        SaveQuest(*master);
        const auto foremost =
            Foremost(*master, [&](const Models::Quest& quest) { return QuestIsInTimeAndNotTutotail(quest, now); });
        // The foremost may be locked, hence the walk back. That gives a quest or throws, so
        // SelectedQuest can be read in the next line, and a failure saves no id.
        SelectQuest(SelectUnlockedQuest(*master, foremost));
        PlainPreferences().Set(gv::Saved_Quest, Json(state.SelectedQuest->ID));
        return ReturnUnit();
    });
}

Models::QuestPtr FindUnlockedQuest(const Models::QuestCatalogue& master, const Models::Quest& quest)
{
    const auto now = OrvaneDateTime::Now();
    // Starts one step back without asking about the quest itself; SelectUnlockedQuest does that
    // first. If C waits for B and B for A, and just A is unlocked, the walk goes from C to B to A.
    auto found = QuestBefore(master, quest, now);
    for (std::size_t steps = 0; !IsQuestUnlocked(*found); ++steps) {
        // A walk longer than the table must have come to some quest twice, as when two wait for
        // each other, and would go on for ever.
        if (steps > master.Quests.size()) {
            throw InvalidOperationException("The quests before " + quest.ID + " wait for each other.");
        }
        found = QuestBefore(master, *found, now);
    }
    return found;
}

Models::QuestPtr SelectUnlockedQuest(const Models::QuestCatalogue& master, const Models::QuestPtr& quest)
{
    return IsQuestUnlocked(*quest) ? quest : FindUnlockedQuest(master, *quest);
}

void SaveQuest(const Models::QuestCatalogue& master) { gv::Instance().ResetQuestList(master.Quests); }

bool IsPermanent(DateTime start, DateTime end) { return (end - start).TotalDays() >= 3650; }

std::string QuestRemainingTime(const Models::Quest& quest)
{
    if (IsPermanent(quest.GetStartDate, quest.GetEndDate)) return "-";
    // The span is negative while the quest is open: two hours before the end it is minus two
    // hours. IsInEventRemainingTime passes it with the same sign.
    return EtcHelper::UIDisplayTimespan(OrvaneDateTime::Now() - quest.GetEndDate);
}

Stream<DateTime> GetQuestEndTime(const Models::Quest& quest)
{
    if (quest.Type != Models::QuestType::BossCycle) return Return(quest.GetEndDate);
    const auto now = OrvaneDateTime::Now();
    // A boss ends with its present slot and not with the quest's own end; with no slot running the
    // answer is MaxValue. The id is copied, since the quest may be gone when the timetable
    // arrives.
    return MasterHelper::LoadMaster<Models::BossCycleQuest>("BCQCatalogue")
        .Map([now, id = quest.ID](const auto& cycle) {
            const auto open = cycle->GetIsInRangeDateTime(now);
            const auto found = std::ranges::find(open, id, &Models::BossCycleQuestData::QuestID);
            return found == open.end() ? DateTime::MaxValue : (*found)->GetEndDateTime(now);
        });
}

std::optional<std::string> IsInEventRemainingTime(const Models::GameEvent& event)
{
    const auto sinceEnd = OrvaneDateTime::Now() - event.AchievableEndDate;
    // From the very moment of the end there is no time left to show.
    if (sinceEnd >= TimeSpan::Zero) return std::nullopt;
    return EtcHelper::UIDisplayTimespan(sinceEnd);
}

}
