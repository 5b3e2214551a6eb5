/*
 * Checks that game days, weeks and months turn at four in the morning, and that a time marked as
 * UTC moves nine hours ahead while an unmarked one stays.
 */
#include "game/rules/game_time.h"

#include <gtest/gtest.h>

using namespace Orvane;
using namespace Orvane::Rules;

TEST(GameTime, BeginsDaysWeeksAndMonthsAtFour)
{
    // Weeks begin on Sunday. One second before four on 1 May still belongs to 30 April, and so to
    // the month that began on 1 April.
    const struct {
        DateTime time, day, week, month;
    } cases[] = {
        // A Wednesday.
        {{2024, 5, 1, 4, 0, 0}, {2024, 5, 1, 4, 0, 0}, {2024, 4, 28, 4, 0, 0}, {2024, 5, 1, 4, 0, 0}},
        {{2024, 5, 1, 3, 59, 59}, {2024, 4, 30, 4, 0, 0}, {2024, 4, 28, 4, 0, 0}, {2024, 4, 1, 4, 0, 0}},
        {{2024, 3, 3, 3, 0, 0}, {2024, 3, 2, 4, 0, 0}, {2024, 2, 25, 4, 0, 0}, {2024, 3, 1, 4, 0, 0}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(DayStart(c.time), c.day) << c.time.ToString();
        EXPECT_EQ(WeekStart(c.time), c.week) << c.time.ToString();
        EXPECT_EQ(MonthStart(c.time), c.month) << c.time.ToString();
        EXPECT_EQ(NextDay(c.time), c.day.AddDays(1));
        EXPECT_EQ(NextWeek(c.time), c.week.AddDays(7));
        EXPECT_EQ(NextMonth(c.time), c.month.AddMonths(1));
    }
    EXPECT_GT(NextWeek(DateTime::MinValue), DateTime::MinValue);  // "never" is a date too
}

TEST(GameTime, MovesOnlyTimesOfAKnownZone)
{
    // 15:30 plus nine hours is 00:30 of the next day, yet the result is still marked Z.
    const DateTime utc(2024, 1, 1, 15, 30, 0, DateTimeKind::Utc);
    EXPECT_EQ(ToFakeJST(utc).ToIso(), "2024-01-02T00:30:00Z");
    EXPECT_EQ(ToFakeJST({2024, 1, 1, 15, 30, 0}).ToIso(), "2024-01-01T15:30:00");
}
