/*
 * Shifts times into game time and finds where their day, week and month begin. WeekStart and
 * MonthStart both build on DayStart, so the hours before 04:00 belong to the day, week or month
 * before, and the Next functions add one span to those beginnings.
 */
#include "game/rules/game_time.h"

namespace Orvane::Rules {

namespace {

constexpr TimeSpan DayBegins{4, 0, 0};

}

DateTime ToFakeJST(DateTime time)
{
    if (time.Kind() == DateTimeKind::Unspecified) return time;
    return time.ToUniversalTime() + GameTimeOffset;
}

DateTime DayStart(DateTime time)
{
    // So close to the smallest time, taking off four hours would fall out of range; WeekStart
    // guards its own subtraction likewise.
    if (time.Ticks() < DayBegins.Ticks()) return DateTime::SpecifyKind(DateTime::MinValue, time.Kind());
    return (time - DayBegins).Date() + DayBegins;
}

DateTime WeekStart(DateTime time)
{
    const auto day = DayStart(time);
    const int sinceSunday = static_cast<int>(day.DayOfWeek());
    if (day.Ticks() < sinceSunday * TimeSpan::TicksPerDay)
        return DateTime::SpecifyKind(DateTime::MinValue, time.Kind());
    return day - TimeSpan(sinceSunday, 0, 0, 0);
}

DateTime MonthStart(DateTime time)
{
    // 1 May, 03:00 has its DayStart on 30 April, and going back 29 days gives 1 April, 04:00.
    const auto day = DayStart(time);
    return day - TimeSpan(day.Day() - 1, 0, 0, 0);
}

DateTime NextDay(DateTime time) { return DayStart(time) + TimeSpan(1, 0, 0, 0); }

DateTime NextWeek(DateTime time) { return WeekStart(time) + TimeSpan(7, 0, 0, 0); }

DateTime NextMonth(DateTime time) { return MonthStart(time).AddMonths(1); }

}
