/*
 * Counts down to eight hours after the given time and swaps the two backgrounds at zero. A claim
 * at 10:00 shows 2:30:00 at 15:30.
 */
#include "game/home/course/home_receive_reward_button.h"

#include <algorithm>

#include "engine/core/text.h"
#include "framework/rx/alarm.h"
#include "game/data/helpers/orvane_date_time.h"

namespace Orvane {

FIELDS(HomeReceiveRewardButton, RemainingBG, MaxBG, TimeText)

void HomeReceiveRewardButton::Show(DateTime from)
{
    _full = from + TimeSpan(8, 0, 0);
    // Drops the countdown of an earlier Show, so only one runs.
    _countdown.Clear();
    Alarm::Snooze(0, 1).Subscribe([this](std::int64_t) { ShowTime(); }).AddTo(_countdown);
}

void HomeReceiveRewardButton::ShowTime()
{
    const auto left = std::max(_full - OrvaneDateTime::Now(), TimeSpan::Zero);
    RemainingBG->SetActive(left > TimeSpan::Zero);
    MaxBG->SetActive(left == TimeSpan::Zero);
    TimeText->SetText(left.ToString("h\\:mm\\:ss"));
}

}
