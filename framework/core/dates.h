#pragma once

#include <string>

#include "engine/core/date_time.h"
#include "framework/names.h"

namespace Brindle {

// A time that is not UTC counts as the device's local time. An unknown zone means the device's own.
DateTime ToTimeZone(const DateTime& source, const std::string& zone);
DateTime ToCurrentTimeZone(const DateTime& source);
DateTime ToTokyoStandardTime(const DateTime& source);

// A game day begins at the given hour.
DateTime ToResetDate(const DateTime& time, int hour);          // the date that the game day carries
DateTime ToResetNextDateTime(const DateTime& time, int hour);  // when the next one begins
DateTime ToResetLastDateTime(const DateTime& time, int hour);  // the last second of this one

bool IsInRange(const DateTime& source, const DateTime& begin, const DateTime& end);  // both bounds lie inside

// The device's clock, moved by a difference that lives in the environment, so that a test of the whole game can set it.
namespace VirtualDateTime {

TimeSpan Diff();
void SetDiff(TimeSpan diff);
DateTime Now();
void SetNow(const DateTime& now);
void Reset();

}

}
