/*
 * Checks the free helper functions for text, dates and collections, mostly by their edges: empty
 * input, limits, wrong formats and values out of range. The tests share no objects. Those that
 * change the time zone variable, the device clock or the virtual clock set them back at the end,
 * because these hold for the whole process.
 */
#include <gtest/gtest.h>

#include <list>
#include <map>

#include "engine/core/process.h"
#include "framework/core/collections.h"
#include "framework/core/dates.h"
#include "framework/core/strings.h"

using namespace Brindle;

namespace {

ENUM(DayKind, Work, Off)

}

TEST(Strings, StandForValuesOfEachType)
{
    EXPECT_TRUE(ToBool(" true"));
    // A char here is one UTF-16 unit. The kana fits into one; the emoji below needs two and is
    // refused.
    EXPECT_EQ(ToChar("あ"), u'あ');
    EXPECT_EQ(To<std::int8_t>("-128"), -128);
    EXPECT_EQ(To<double>("1.5"), 1.5);
    EXPECT_EQ(To<DateTime>("2024/04/01"), DateTime(2024, 4, 1));
    EXPECT_EQ(ToEnum<DayKind>("Off"), DayKind::Off);
    EXPECT_THROW(ToBool("1"), FormatException);
    EXPECT_THROW(ToChar("😀"), FormatException);
    EXPECT_THROW(ToByte("256"), OverflowException);
    // Names of enum values must match in case as well.
    EXPECT_THROW(ToEnum<DayKind>("off"), FormatException);
    try {
        To<TimeSpan>("x");
        // Reached only if nothing was thrown. The try block is there because the message is
        // compared too, letter for letter.
        ADD_FAILURE();
    } catch (const NotSupportedException& error) {
        EXPECT_EQ(error.Message(), "Not supporeted. type: $TimeSpan");
    }
}

TEST(Strings, ReadVersionsThatCompareByTheirParts)
{
    // Parts compare as numbers, so 9 is less than 10 where plain text would say otherwise. A part
    // left out ranks below a zero.
    EXPECT_LT(ToVersion("1.9"), ToVersion("1.10"));
    EXPECT_LT(ToVersion("1.2"), ToVersion("1.2.0"));
    EXPECT_EQ(ToVersion("1.2.3.4").ToString(), "1.2.3.4");
    // Two to four parts are needed, each a number without a sign; an empty part is refused as
    // well.
    for (const char* text : {"", "1", "1.2.3.4.5", "1.x", "1.-2", "1..2"})
        EXPECT_THROW(ToVersion(text), FormatException) << text;
}

TEST(Strings, AreCutAndChanged)
{
    EXPECT_EQ(SnakeToPascal("user_name_id"), "UserNameId");
    // Empty pieces between underscores leave nothing behind.
    EXPECT_EQ(SnakeToPascal("__a__b"), "AB");
    EXPECT_EQ(SnakeToPascal(""), "");
    EXPECT_EQ(Left("abc", 5), "abc");
    EXPECT_EQ(Left("abc", 0), "");
    EXPECT_EQ(Right("abcdef", 2), "ef");
    EXPECT_EQ(Right("a", 2), "a");
    // The limit includes the ellipsis, so four leave room for three letters. It counts characters
    // and not bytes: the three kana below fit into three.
    EXPECT_EQ(Trimming("abcdef", 4), "abc…");
    EXPECT_EQ(Trimming("あいう", 3), "あいう");
    EXPECT_THROW(Left("abc", -1), ArgumentException);
    EXPECT_THROW(Trimming("abc", 0), ArgumentException);
    EXPECT_EQ(ToWide("A~😀"), "Ａ～😀");
    EXPECT_EQ(ToNarrow(ToWide("A~あ")), "A~あ");
    EXPECT_TRUE(HasWideChar("aあ"));
    EXPECT_FALSE(HasWideChar("aｱ"));  // half-width kana take one byte
    EXPECT_EQ(Base64ToString(ToBase64("あ", "Shift_JIS"), "Shift_JIS"), "あ");
    // 1572864 / 1048576 is 1.5. The next value divides by 1024 and also shows the separators for
    // thousands.
    EXPECT_EQ(ToMB(1572864), "1.50");
    EXPECT_EQ(ToKB(1048576000), "1,024,000.00");
    std::string builder;
    // The innermost call runs first, and each returns the builder to the next. A count of -1 adds
    // nothing, b gets a line break each time, and the c's share one at the end.
    RepeatLine(RepeatWithNewLine(Repeat(builder, "a", -1), "b", 2), "c", 3);
    EXPECT_EQ(builder, "b\nb\nccc\n");
}

TEST(Dates, CountGameDaysFromTheirResetHour)
{
    const DateTime before(2024, 4, 2, 4, 59, 59), at(2024, 4, 2, 5, 0, 0);
    // One second before five o'clock the game day is still the first of April.
    EXPECT_EQ(ToResetDate(before, 5), DateTime(2024, 4, 1));
    EXPECT_EQ(ToResetDate(at, 5), DateTime(2024, 4, 2));
    EXPECT_EQ(ToResetNextDateTime(before, 5), at);
    // The next reset is strictly later: asked at the very moment of a reset, it gives tomorrow's.
    EXPECT_EQ(ToResetNextDateTime(at, 5), DateTime(2024, 4, 3, 5, 0, 0));
    EXPECT_EQ(ToResetLastDateTime(at, 5), DateTime(2024, 4, 3, 4, 59, 59));
    // Both ends belong to the range, so a range of a single moment is valid; one that ends before
    // it starts throws.
    EXPECT_TRUE(IsInRange(at, at, at));
    EXPECT_FALSE(IsInRange(before, at, at));
    EXPECT_THROW(IsInRange(at, at, before), ArgumentException);
}

TEST(Dates, ChangeZonesAndFallBackToTheDevicesOwn)
{
    // The sign in TZ is reversed: XYZ-3 lies three hours ahead of UTC.
    SetVariable("TZ", "XYZ-3");
    const DateTime utc(2024, 4, 1, 0, 0, 0, DateTimeKind::Utc);
    EXPECT_EQ(ToTokyoStandardTime(utc), DateTime(2024, 4, 1, 9, 0, 0));
    // A time without a kind is read as the device's own: 3:00 here is midnight in UTC, and so 9:00
    // in Tokyo.
    EXPECT_EQ(ToTokyoStandardTime(DateTime(2024, 4, 1, 3, 0, 0)), DateTime(2024, 4, 1, 9, 0, 0));
    EXPECT_EQ(ToTimeZone(utc, "Nowhere"), DateTime(2024, 4, 1, 3, 0, 0));
    SetVariable("TZ", std::nullopt);
}

TEST(Dates, FollowTheAdjustedClock)
{
    // The clock stands still, so that separate readings of it can be compared exactly.
    SetUtcClock([] { return DateTime(2024, 4, 1, 0, 0, 0, DateTimeKind::Utc); });
    const DateTime now = DateTime::Now();
    VirtualDateTime::SetNow(now.AddHours(1));
    EXPECT_EQ(VirtualDateTime::Diff(), TimeSpan(1, 0, 0));
    EXPECT_EQ(VirtualDateTime::Now(), now.AddHours(1));
    VirtualDateTime::Reset();
    EXPECT_EQ(VirtualDateTime::Now(), now);
    SetUtcClock(nullptr);
}

TEST(Collections, RotateAndLookUp)
{
    std::vector<int> list{1, 2, 3};
    RotateLeft(list);
    EXPECT_EQ(list, (std::vector<int>{2, 3, 1}));
    // PopFront both returns and removes the first element, so it has no answer for an empty list
    // and throws.
    EXPECT_EQ(PopFront(list), 2);
    std::list<std::string> linked{"a", "b", "c"};
    RotateRight(linked);
    EXPECT_EQ(linked, (std::list<std::string>{"c", "a", "b"}));
    std::vector<int> empty;
    EXPECT_THROW(PopFront(empty), InvalidOperationException);
    EXPECT_THROW(RotateLeft(empty), InvalidOperationException);
    EXPECT_THROW(RotateRight(empty), InvalidOperationException);
    const std::map<std::string, int> table{{"a", 1}};
    EXPECT_EQ(*GetValue(table, "a"), 1);
    EXPECT_EQ(GetString(table, "a"), "1");
    // A missing key gives an empty text and no error.
    EXPECT_EQ(GetString(table, "b"), "");
}
