/*
 * Turns the boss timetable into one week's plan of bosses and shows it in a dialog. Opening the
 * dialog starts the load of the timetable; what arrives becomes a schedule, which fills the cells
 * of the weekdays, marks today and lists the week's bosses as icons. The schedule keeps nothing
 * but boss IDs, so the views look no further into quests or slots.
 */
#include "game/quest/view/encounter_schedule.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_helper.h"
#include "game/data/master_loader.h"
#include "game/data/models/enemy.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/who_is.h"
#include "game/quest/quest_helper.h"
#include "game/quest/shown_quest.h"
#include "game/rules/game_time.h"
#include "game/state/gv.h"

namespace Orvane::Quest::Models {

namespace {

// Gives an empty ID when the catalogue, the quest or its bosses are missing. Of several bosses the
// first counts.
std::string BossOf(const std::string& questID)
{
    const auto master = MasterLoader::GetMaster<Master::QuestCatalogue>("QSTCatalogue");
    const auto quest = master ? master->GetQuest(questID) : nullptr;
    const auto bosses = quest ? QuestHelper::BossesOf(*quest) : std::vector<std::shared_ptr<const Master::Enemy>>();
    return bosses.empty() ? "" : bosses[0]->ID;
}

}

EncounterSchedule::EncounterSchedule(const Master::BossCycleQuest& timetable)
{
    const auto start = GetTime(OrvaneDateTime::Now()).first;
    // Here i is both the weekday and the offset from the week's start, so the two have to begin on
    // the same day.
    for (int i = 0; i < Master::BossCycleQuest::WeekDaysCount; ++i) {
        auto& day = Schedule[static_cast<DayOfWeek>(i)];
        for (const auto* slot : timetable.GetIsInRangeDay(start.AddDays(i))) {
            // Each stands at its own time, whoever else is missing.
            auto& boss = day.BossIDs[static_cast<std::size_t>(std::clamp(slot->StartHour, 0, 2))];
            // StartHour serves as an index, and 5 would be clamped to 2. The first slot that
            // yields a boss keeps the place; a later one fills it only while it's still empty.
            if (boss.empty()) boss = BossOf(slot->QuestID);
        }
    }
}

std::vector<std::string> EncounterSchedule::BossIDs() const
{
    std::vector<std::string> all;
    for (const auto& [weekDay, day] : Schedule) {
        for (const auto& id : day.BossIDs) {
            // Compares what WhoIs makes of the IDs, so two different IDs with the same result give
            // one entry, the one that came first.
            if (!id.empty() && !std::ranges::count(all, WhoIs(id), WhoIs)) all.push_back(id);
        }
    }
    return all;
}

std::pair<DateTime, DateTime> EncounterSchedule::GetTime(DateTime currentTime)
{
    // Ends one second before the next week begins, so that both times lie within the same week.
    return {Rules::WeekStart(currentTime), Rules::NextWeek(currentTime).AddSeconds(-1)};
}

}

namespace Orvane::Quest::View {

FIELDS(EncounterScheduleDay, BossIcons)
FIELDS(EncounterScheduleDialog, BASE(DialogBase), CloseButton, BossIconTemplate, BossIconContents, Days, Today)

void EncounterScheduleDay::Initialize(const Models::EncounterSchedule::Day& day)
{
    for (std::size_t i = 0; i < BossIcons.size(); ++i) BossIcons[i]->Show(day.BossIDs[i]);
}

void EncounterScheduleDialog::OnStart() { BindClose(CloseButton); }

Stream<Unit> EncounterScheduleDialog::Open()
{
    // Opening doesn't wait for the load: a timetable that comes later fills the dialog while it's
    // already open.
    return Defer([this] {
        MasterHelper::LoadMaster<Orvane::Models::BossCycleQuest>("BCQCatalogue")
            .Subscribe([this](const auto& timetable) { Initialize(Models::EncounterSchedule(*timetable)); })
            .AddTo(this);
        return DialogBase::Open();
    });
}

void EncounterScheduleDialog::Initialize(const Models::EncounterSchedule& schedule)
{
    const auto today = Rules::DayStart(OrvaneDateTime::Now()).DayOfWeek();
    for (const auto& [weekDay, day] : schedule.Schedule) {
        const auto place = static_cast<std::size_t>(weekDay);
        // The screen may have fewer cells or marks than the week has days; the rest are passed
        // over.
        if (place < Days.size()) Days[place]->Initialize(day);
        if (place < Today.size()) Today[place]->SetActive(weekDay == today);
    }
    // Icons of an earlier filling would otherwise stay beside the new ones.
    DestroyChildren(*BossIconContents);
    for (const auto& id : schedule.BossIDs()) {
        const auto icon = TemplateFactory::Clone<BossIcon>(*BossIconTemplate, {.parent = BossIconContents.Get()});
        icon->Show(id);
        icon->SetActiveBossIndex(false);
    }
}

}
