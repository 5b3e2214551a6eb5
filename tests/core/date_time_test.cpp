/*
 * Checks calendar arithmetic, patterns, parsing and zones of DateTime, and the parts and texts of
 * TimeSpan. Tests that depend on local time hold a Zone, which sets TZ for the whole process until
 * the end of its scope. DateTimes compare equal whatever their kind, so the kind is checked on its
 * own where it matters.
 */
#include "engine/core/date_time.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/exception.h"
#include "engine/core/process.h"

using namespace engine;

namespace {

// The device stands in Japan, or wherever the test says, whatever the machine's own zone is.
struct Zone {
    // In such rules the offset counts westward: "JST-9" is nine hours ahead of UTC.
    explicit Zone(const char* rule) { SetVariable("TZ", rule); }
    // Removes the variable instead of bringing back an earlier value, so one Zone must not be
    // nested in another.
    ~Zone() { SetVariable("TZ", std::nullopt); }
};

}

TEST(DateTime, CountsTheCalendarFromItsFirstToItsLastDay)
{
    EXPECT_EQ(DateTime(1, 1, 1), DateTime::MinValue);
    // A tick is 100 nanoseconds, 10,000 of them to a millisecond. So 999 milliseconds and 9,999
    // ticks are the last tick of the second.
    EXPECT_EQ(DateTime(9999, 12, 31, 23, 59, 59, 999).AddTicks(9999), DateTime::MaxValue);
    // 719,162 days lie before 1970, each of 864,000,000,000 ticks.
    EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), 621'355'968'000'000'000);

    DateTime day(1, 1, 1);
    // Each round starts on the first of a month, steps to its last day and from there to the next
    // first. A wrong length of a month therefore shows at once, and ASSERT stops there instead of
    // reporting every later month as well.
    for (int year = 1; year <= 2100; ++year) {
        for (int month = 1; month <= 12; ++month) {
            const int days = DateTime::DaysInMonth(year, month);
            ASSERT_EQ(day, DateTime(year, month, 1));
            day = day.AddDays(days - 1);
            ASSERT_TRUE(day.Year() == year && day.Month() == month && day.Day() == days) << year << '/' << month;
            day = day.AddDays(1);
        }
    }
    EXPECT_EQ(DateTime(2024, 2, 29).DayOfWeek(), DayOfWeek::Thursday);
    EXPECT_THROW(DateTime(2023, 2, 29), ArgumentOutOfRangeException);
    EXPECT_THROW(DateTime::MinValue.AddTicks(-1), ArgumentOutOfRangeException);
    EXPECT_THROW(DateTime::MaxValue + TimeSpan::MaxValue, ArgumentOutOfRangeException);
}

TEST(DateTime, AddsMonthsWithinShorterOnesAndKeepsTimeAndKind)
{
    const DateTime last(2024, 1, 31, 12, 30, 0, DateTimeKind::Utc);
    // A day that the target month lacks becomes its last one: January 31 turns into February 29.
    EXPECT_EQ(last.AddMonths(1), DateTime(2024, 2, 29, 12, 30, 0));
    EXPECT_EQ(last.AddMonths(-2), DateTime(2023, 11, 30, 12, 30, 0));
    // The shortened day is not remembered: from February 29 a year leads to February 28, with no
    // way back to 31.
    EXPECT_EQ(last.AddMonths(1).AddMonths(12), DateTime(2025, 2, 28, 12, 30, 0));
    EXPECT_EQ(last.AddMonths(1).Kind(), DateTimeKind::Utc);
}

TEST(DateTime, WritesByPatternAndReadsItsOwnTextBack)
{
    const DateTime time(2024, 4, 1, 0, 5, 9, 70);
    // Five past midnight tells HH, which gives 00, from hh, which gives 12. Quoted text and a
    // character after a backslash stand for themselves, ff cuts 70 milliseconds to 07, and a lone
    // "d" is the whole short date, not the day.
    const std::pair<const char*, const char*> cases[] = {
        {"yyyy/MM/dd HH:mm", "2024/04/01 00:05"},
        {"MM/dd HH時", "04/01 00時"},
        {"MM/dd hh:mm", "04/01 12:05"},
        {"M月d日 'um' H\\h", "4月1日 um 0h"},
        {"yy ss.ff", "24 09.07"},
        {"d", "2024/04/01"},
        {"", "2024/04/01 00:05:09"},
    };
    for (const auto& [pattern, text] : cases) EXPECT_EQ(time.ToString(pattern), text) << pattern;
    // The default text ends with the seconds, so the 70 milliseconds are gone after reading.
    EXPECT_EQ(DateTime::Parse(time.ToString()), DateTime(2024, 4, 1, 0, 5, 9));
    EXPECT_EQ(DateTime::Parse(DateTime::MinValue.ToString()), DateTime::MinValue);
}

TEST(DateTime, ReadsTheFormsThatTablesAndServersUse)
{
    const Zone japan("JST-9");
    // An offset is turned into the device's time: 09:05:06 at -03:30 is 12:35:06 UTC and 21:35:06
    // in Japan. A seventh digit of the fraction is one tick, and a Z keeps the time in UTC.
    const std::tuple<const char*, DateTime, DateTimeKind> cases[] = {
        {"2024/4/1 9:05", DateTime(2024, 4, 1, 9, 5, 0), DateTimeKind::Unspecified},
        {" 2024-04-01 ", DateTime(2024, 4, 1), DateTimeKind::Unspecified},
        {"04/01/2024 09:05:06", DateTime(2024, 4, 1, 9, 5, 6), DateTimeKind::Unspecified},
        {"2024-04-01T09:05:06.25", DateTime(2024, 4, 1, 9, 5, 6, 250), DateTimeKind::Unspecified},
        {"2024-04-01T09:05:06.2500001Z", DateTime(2024, 4, 1, 9, 5, 6, 250).AddTicks(1), DateTimeKind::Utc},
        {"2024-04-01T09:05:06-03:30", DateTime(2024, 4, 1, 21, 35, 6), DateTimeKind::Local},
    };
    for (const auto& [text, time, kind] : cases) {
        const DateTime read = DateTime::Parse(text);
        EXPECT_EQ(read, time) << text;
        EXPECT_EQ(read.Kind(), kind) << text;
    }
    for (const char* text : {"", "2024", "2024/13/01", "2023-02-29", "2024/04/01 24:00", "2024/04/01 9", "2024/04-01",
                             "2024/04/01 09:05 x", "0000/01/01", "1/2/3"}) {
        // A failed TryParse must leave its target as it was.
        DateTime untouched(2000, 1, 1);
        EXPECT_FALSE(DateTime::TryParse(text, untouched)) << text;
        EXPECT_EQ(untouched, DateTime(2000, 1, 1));
    }
    EXPECT_THROW(DateTime::Parse("soon"), FormatException);
}

TEST(DateTime, KeepsKindAndEveryTickInIsoText)
{
    // Summer time runs from the second Sunday in March to the first in November, so July stands at
    // -04:00.
    const Zone newYork("EST5EDT,M3.2.0,M11.1.0");
    EXPECT_EQ(DateTime(2024, 7, 1, 8, 0, 0, DateTimeKind::Local).ToIso(), "2024-07-01T08:00:00-04:00");
    // The ends of the calendar are the hard cases: MaxValue as New York time would lie beyond the
    // calendar in UTC, yet it has to come back unchanged.
    for (const DateTime& time : {DateTime(2024, 7, 1, 8, 0, 0, 500), DateTime::MinValue, DateTime::MaxValue}) {
        for (const auto kind : {DateTimeKind::Unspecified, DateTimeKind::Utc, DateTimeKind::Local}) {
            const DateTime read = DateTime::Parse(DateTime::SpecifyKind(time, kind).ToIso());
            EXPECT_EQ(read, time);
            EXPECT_EQ(read.Kind(), kind);
        }
    }
}

TEST(DateTime, ConvertsBetweenZonesAcrossTheChangeOfClocks)
{
    const Zone newYork("EST5EDT,M3.2.0,M11.1.0");
    // One second before the clocks change: 06:59:59 UTC is 01:59:59 in New York, and the next
    // second is 03:00:00, as the hour from two to three is left out.
    const DateTime before(2024, 3, 10, 6, 59, 59, DateTimeKind::Utc);
    EXPECT_EQ(before.ToLocalTime(), DateTime(2024, 3, 10, 1, 59, 59));
    EXPECT_EQ(before.AddSeconds(1).ToLocalTime(), DateTime(2024, 3, 10, 3, 0, 0));
    // In spring no local hour occurs twice, so each of these 48 leads back to exactly one UTC
    // time.
    for (int hour = 0; hour < 48; ++hour) {
        const DateTime time = before.AddHours(hour);
        EXPECT_EQ(time.ToLocalTime().ToUniversalTime(), time);
    }
    // A time of unspecified kind is taken as local here.
    EXPECT_EQ(DateTime(2024, 7, 1, 8, 0, 0).ToUniversalTime(), DateTime(2024, 7, 1, 12, 0, 0));

    DateTime result;
    EXPECT_TRUE(TryConvertToZone(before, "Tokyo Standard Time", result));
    EXPECT_EQ(result, DateTime(2024, 3, 10, 15, 59, 59));
    EXPECT_FALSE(TryConvertToZone(before, "Nowhere/Land", result));
    EXPECT_FALSE(TryConvertToZone(before, "../zoneinfo/UTC", result));
    // Converting into another zone must not leave the device in it.
    EXPECT_EQ(GetVariable("TZ"), "EST5EDT,M3.2.0,M11.1.0");
}

TEST(DateTime, TakesTheDevicesTimeFromTheClockItIsGiven)
{
    const Zone japan("JST-9");
    // 15:00 UTC is midnight of the next day in Japan.
    SetUtcClock([] { return DateTime(2024, 4, 1, 15, 0, 0, DateTimeKind::Utc); });
    EXPECT_EQ(DateTime::Now(), DateTime(2024, 4, 2));
    // The clock is shared by all tests, so it is given back. UtcNow then tells the real time
    // again, later than the one set above.
    SetUtcClock(nullptr);
    EXPECT_GT(DateTime::UtcNow(), DateTime(2024, 4, 2));
}

TEST(TimeSpan, SharesItsSignWithAllParts)
{
    const TimeSpan span = -TimeSpan(1, 2, 3, 4, 5);
    EXPECT_EQ(span.Days(), -1);
    EXPECT_EQ(span.Hours(), -2);
    EXPECT_EQ(span.Minutes(), -3);
    EXPECT_EQ(span.Seconds(), -4);
    EXPECT_EQ(span.Milliseconds(), -5);
    EXPECT_DOUBLE_EQ(TimeSpan::FromMinutes(-90).TotalSeconds(), -5400);
    // That would be 8.64e21 ticks, far more than 64 bits hold.
    EXPECT_THROW(TimeSpan::FromDays(1e10), OverflowException);
    EXPECT_THROW(TimeSpan::FromSeconds(NAN), OverflowException);
}

TEST(TimeSpan, WritesByPatternAndReadsItsOwnTextBack)
{
    EXPECT_EQ(TimeSpan(7, 5, 9).ToString("h\\:mm\\:ss"), "7:05:09");
    // The pattern names no days, so the one day is dropped rather than added to the hours as 31.
    EXPECT_EQ(TimeSpan(1, 7, 5, 9).ToString("hh:mm:ss"), "07:05:09");
    // A fraction is written with all seven digits or, when it is zero, not at all. Days are set
    // off by a point.
    const std::pair<TimeSpan, const char*> cases[] = {
        {TimeSpan::FromSeconds(1.5), "00:00:01.5000000"},
        {-TimeSpan(12, 0, 0, 1), "-12.00:00:01"},
        {TimeSpan(), "00:00:00"},
    };
    for (const auto& [span, text] : cases) {
        EXPECT_EQ(span.ToString(), text);
        EXPECT_EQ(TimeSpan::Parse(text), span);
    }
    TimeSpan result;
    // Minutes end at 59 and hours at 23, and days need a point, not a colon, before the hours.
    for (const char* text : {"", "1:60", "25:00:00", "1:2:3:4", "1.2", "0.2"})
        EXPECT_FALSE(TimeSpan::TryParse(text, result)) << text;
}
