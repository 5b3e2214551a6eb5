/*
 * Shows how long the current event still runs and, while time is left, sets a timer that runs the
 * same method again until the end has been reached.
 */
#include "game/events/event_end_time.h"

#include "framework/rx/alarm.h"
#include "game/data/models/event.h"
#include "game/quest/quest_helper.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(EventEndTime, EndDateText, EndDate, ShowAfterEnd, HideAfterEnd)

void EventEndTime::SetEndTime()
{
    const auto& event = *gv::Instance().CurrentEvent;
    const auto left = QuestHelper::IsInEventRemainingTime(event);
    // A permanent event hides its date even while time is left.
    EndDate->SetActive(left && !QuestHelper::IsPermanent(event.StartDate, event.AchievableEndDate));
    EndDateText->SetText(left ? "あと" + *left : "");
    for (const auto& one : ShowAfterEnd) one->SetActive(!left);
    for (const auto& one : HideAfterEnd) one->SetActive(left.has_value());
    _timeCounting = Subscription();
    if (left) _timeCounting = Alarm::Timer(10).Subscribe([this](std::int64_t) { SetEndTime(); });
}

}
