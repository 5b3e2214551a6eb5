/*
 * Converts times between zones, finds the bounds of a day that begins at a given hour, and runs a
 * clock beside the device's. That clock keeps its offset as ticks in one environment variable,
 * which is read anew at every call.
 */
#include "framework/core/dates.h"

#include "engine/core/exception.h"
#include "framework/core/environment_variable.h"
#include "framework/core/strings.h"

namespace Brindle {

DateTime ToTimeZone(const DateTime& source, const std::string& zone)
{
    DateTime result;
    return TryConvertToZone(source, zone, result) ? result : ToCurrentTimeZone(source);
}

DateTime ToCurrentTimeZone(const DateTime& source) { return source.ToUniversalTime().ToLocalTime(); }
DateTime ToTokyoStandardTime(const DateTime& source) { return ToTimeZone(source, "Tokyo Standard Time"); }

// With hour 5, 03:00 on the 10th moves back to 22:00 on the 9th and so carries the 9th.
DateTime ToResetDate(const DateTime& time, int hour) { return time.AddHours(-hour).Date(); }

DateTime ToResetNextDateTime(const DateTime& time, int hour)
{
    // With hour 5, 03:00 leads to 05:00 today, but 05:00 sharp already to tomorrow's.
    return time.Date().AddDays(time.Hour() >= hour ? 1 : 0).AddHours(hour);
}

DateTime ToResetLastDateTime(const DateTime& time, int hour) { return ToResetNextDateTime(time, hour).AddSeconds(-1); }

bool IsInRange(const DateTime& source, const DateTime& begin, const DateTime& end)
{
    if (begin > end) throw ArgumentException("Start time is set to future than end time");
    return begin <= source && source <= end;
}

namespace VirtualDateTime {

namespace {
constexpr const char* Variable = "BRINDLE_DATETIME_DIFF";
}

TimeSpan Diff() { return TimeSpan(ToLong(EnvironmentVariable::Get(Variable, "0"))); }
void SetDiff(TimeSpan diff) { SetVariable(Variable, std::to_string(diff.Ticks())); }
DateTime Now() { return DateTime::Now() + Diff(); }
// Keeps the distance, not the time itself, so the clock goes on running.
void SetNow(const DateTime& now) { SetDiff(now - DateTime::Now()); }
void Reset() { SetDiff(TimeSpan::Zero); }

}

}
