#pragma once

#include "engine/core/date_time.h"
#include "framework/names.h"

// The game keeps Japan's time, UTC + 9 hours, whatever the device is set to. A day begins at 04:00, a week on Sunday
// and a month on its first at that hour. All times here are game time except where it says otherwise.
namespace Orvane::Rules {

inline constexpr TimeSpan GameTimeOffset{9, 0, 0};

// A time with a known zone as game time, of the kind UTC. One without a zone is taken for game time already.
DateTime ToFakeJST(DateTime time);

// The last beginning at or before the time.
DateTime DayStart(DateTime time);
DateTime WeekStart(DateTime time);
DateTime MonthStart(DateTime time);

// The first beginning after it.
DateTime NextDay(DateTime time);
DateTime NextWeek(DateTime time);
DateTime NextMonth(DateTime time);

}
