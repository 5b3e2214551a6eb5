#pragma once

#include <map>

#include "engine/core/date_time.h"
#include "game/ui/boss_icon.h"
#include "game/ui/dialog_base.h"

namespace Orvane::Models {
struct BossCycleQuest;
}

namespace Orvane::Quest::Models {

// Which boss waits when in this week, which begins on Sunday at four in the morning.
struct EncounterSchedule {
    struct Day {
        std::vector<std::string> BossIDs = std::vector<std::string>(3);  // morning, afternoon, midnight; empty: nobody
    };

    explicit EncounterSchedule(const Orvane::Models::BossCycleQuest& timetable);

    std::map<engine::DayOfWeek, Day> Schedule;

    std::vector<std::string> BossIDs() const;                            // each once, in the order in which they come
    static std::pair<DateTime, DateTime> GetTime(DateTime currentTime);  // begin and end of its week
};

}

namespace Orvane::Quest::View {

class EncounterScheduleDay : public UIBase {
public:
    void Initialize(const Models::EncounterSchedule::Day& day);

private:
    std::vector<Ref<BossIcon>> BossIcons;  // morning, afternoon, midnight
};

class EncounterScheduleDialog : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open() override;

protected:
    void OnStart() override;

private:
    void Initialize(const Models::EncounterSchedule& schedule);

    Ref<Button> CloseButton;
    Ref<Entity> BossIconTemplate;
    Ref<Entity> BossIconContents;
    std::vector<Ref<EncounterScheduleDay>> Days;  // from Sunday on
    std::vector<Ref<Entity>> Today;               // a mark on each
};

}
