/*
 * Checks filling in and formatting of text and numbers, parsing of numbers, and work on UTF-8 text
 * that is counted in UTF-16 units. Tables set inputs beside exact results, mostly at the edges:
 * rounding, signs, limits of a type, damaged bytes and characters that a cut would split.
 */
#include "engine/core/text.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/core/date_time.h"
#include "engine/core/exception.h"

using namespace engine;

TEST(Format, FillsHolesInAnyOrderWidthAndFormat)
{
    EXPECT_EQ(Format("{1}-{0}-{1}", 1, "a"), "a-1-a");
    // Width counts characters and not bytes: "あい" takes two of four places, although it has six
    // bytes. A negative width puts the padding on the right.
    EXPECT_EQ(Format("[{0,4}|{1,-4}|{2, 3}]", 42, "あい", true), "[  42|あい  |True]");
    EXPECT_EQ(Format("{0,-2147483648}", 1).size(), 1000u);  // no wider, whatever is asked for
    // Doubled braces are literal ones, so the three on each side are one brace of text and one of
    // the hole.
    EXPECT_EQ(Format("{{{0}}} {1:MM/dd}", std::string("x"), DateTime(2024, 4, 1)), "{x} 04/01");
    EXPECT_EQ(Format("残り{0:N0}回 ×{1:F2}", 12345, 1.5f), "残り12,345回 ×1.50");
    // Only one value is given, so "{1}" is a fault as well.
    for (const char* damaged : {"{0", "}", "{", "{x}", "{0:N0", "{0 1}", "{1}", "{-1}", "{99999999999999999999}"}) {
        EXPECT_THROW(Format(damaged, 1), FormatException) << damaged;
    }
    EXPECT_THROW(Format("{0}"), FormatException);
}

TEST(Format, WritesNumbersByPattern)
{
    // Halves are rounded away from zero by the decimal digits: 1.005 gives 1.01, although its
    // binary value lies just below. What rounds to zero loses its sign. A comma between places
    // groups all digits, quoted digits are plain text, a minus goes before leading text, and "%"
    // multiplies by 100.
    const std::tuple<double, const char*, const char*> cases[] = {
        {1234567.891, "N0", "1,234,568"},
        {-1234.5, "N", "-1,234.50"},
        {999.995, "N2", "1,000.00"},
        {0.5, "f0", "1"},
        {-0.4, "F0", "0"},
        {1.005, "F2", "1.01"},
        {0, "#,0", "0"},
        {1234567, "#,0", "1,234,567"},
        {1024000, "#,0.00", "1,024,000.00"},
        {12.34, "0.#", "12.3"},
        {12.04, "0.#", "12"},
        {0.0005, "0.000", "0.001"},
        {3.456, "00.00", "03.46"},
        {1234, "000,000,000", "000,001,234"},
        {1234567890, "00000000,#", "1,234,567,890"},
        {12, "00000000,#", "000,000,012"},
        {-7.5, "約0.0'0'枚", "-約7.50枚"},
        {0.256, "0.#%", "25.6%"},
        {0, "#", ""},
    };
    for (const auto& [value, pattern, text] : cases) EXPECT_EQ(FormatNumber(value, pattern), text) << pattern;
    EXPECT_EQ(FormatNumber(7, "D2"), "07");
    EXPECT_EQ(FormatNumber(-7, "D3"), "-007");
    // The one integer whose absolute value doesn't fit its own type.
    EXPECT_EQ(FormatNumber(std::numeric_limits<std::int64_t>::min(), "N0"), "-9,223,372,036,854,775,808");
    // D is for integers only.
    EXPECT_THROW(FormatNumber(7.5, "D2"), FormatException);
    EXPECT_THROW(FormatNumber(7, "Q2"), FormatException);
}

TEST(Format, ShowsTheDigitsThatAFractionReallyHas)
{
    // The sum is really 0.30000000000000004; by default a double shows at most 15 digits, and a
    // float 7.
    EXPECT_EQ(FormatNumber(0.1 + 0.2), "0.3");
    EXPECT_EQ(FormatNumber(1.1f * 3), "3.3");
    EXPECT_EQ(FormatNumber(16777216.0f), "16777216");
    // The nearest float to this literal is already 10.
    EXPECT_EQ(FormatNumber(9.9999999f), "10");
    EXPECT_EQ(FormatNumber(0.00012), "0.00012");
    EXPECT_EQ(FormatNumber(0.00001), "1E-05");
    EXPECT_EQ(FormatNumber(1.5e300), "1.5E+300");
    EXPECT_EQ(FormatNumber(-0.0), "0");
    EXPECT_EQ(FormatNumber(std::numeric_limits<float>::infinity(), "N0"), "Infinity");
    for (const double value : {0.1 + 0.2, 5e-324, 1.7976931348623157e308, -1.0 / 3}) {
        // "R" writes as many digits as it takes to read the very same value back, even for the
        // smallest and the largest double.
        EXPECT_EQ(ParseNumber<double>(FormatNumber(value, "R")), value);
    }
}

TEST(ParseNumber, TellsWrongTextFromTooLargeNumbers)
{
    EXPECT_EQ(ParseNumber<int>(" -2147483648 "), std::numeric_limits<int>::min());
    EXPECT_EQ(ParseNumber<std::uint8_t>("+255"), 255);
    EXPECT_FLOAT_EQ(ParseNumber<float>(".5"), 0.5f);
    // Too small a number becomes zero, while one too large for its type throws.
    EXPECT_EQ(ParseNumber<double>("1e-999"), 0);
    EXPECT_THROW(ParseNumber<int>("2147483648"), OverflowException);
    EXPECT_THROW(ParseNumber<std::int8_t>("-129"), OverflowException);
    EXPECT_THROW(ParseNumber<float>("1e99"), OverflowException);
    for (const char* text : {"", " ", "-", "+-1", "1x", "1 2", "0x10", "1.5", "inf", "nan"}) {
        EXPECT_THROW(ParseNumber<int>(text), FormatException) << text;
    }
    EXPECT_THROW(ParseNumber<double>("inf"), FormatException);
    int kept = 5;
    // On failure the target keeps its value.
    EXPECT_FALSE(TryParseNumber("99999999999", kept));
    EXPECT_EQ(kept, 5);
}

TEST(Text, CountsAndCutsUtf16UnitsWithoutSplittingACharacter)
{
    const std::string text = "aあ😀b";  // 1 + 1 + 2 + 1 units
    EXPECT_EQ(Utf16Length(text), 5u);
    // A cut inside the emoji, units 2 and 3, leaves it out whole: three units from 0 give "aあ",
    // and two from 3 give only "b". A start beyond the end gives nothing, and start plus SIZE_MAX
    // must not wrap around.
    const std::tuple<std::size_t, std::size_t, const char*> cases[] = {
        {0, 2, "aあ"}, {0, 3, "aあ"}, {0, 4, "aあ😀"}, {2, 2, "😀"},           {3, 2, "b"},
        {3, 1, ""},    {5, 1, ""},    {9, 9, ""},      {1, SIZE_MAX, "あ😀b"},
    };
    for (const auto& [start, length, part] : cases)
        EXPECT_EQ(Utf16Part(text, start, length), part) << start << ',' << length;
    EXPECT_EQ(ToUtf16(text), u"aあ😀b");
    EXPECT_EQ(ToUtf8(u"aあ😀b"), text);
}

TEST(Text, ReplacesWhatIsDamaged)
{
    // A byte that never occurs, a character cut short, an overlong form, half a surrogate pair, a
    // value beyond Unicode and a lone continuation byte. How many marks follow the first is left
    // open; the "b" has to survive.
    for (const char* damaged : {"\xff", "\xe3\x81", "\xc0\xaf", "\xed\xa0\x80", "\xf5\x80\x80\x80", "\x80"}) {
        const std::u16string units = ToUtf16(std::string("a") + damaged + "b");
        EXPECT_EQ(units.substr(0, 2), u"a\uFFFD") << damaged;
        EXPECT_EQ(units.back(), u'b');
    }
    // A first half without its second, and a second half without its first.
    const char16_t half[] = {0xD83D, u'x', 0xDE00};
    EXPECT_EQ(ToUtf8({half, 3}), "\uFFFDx\uFFFD");
}

TEST(Text, SplitsJoinsReplacesAndTrims)
{
    using List = std::vector<std::string>;
    EXPECT_EQ(Split("a,,b,", ","), (List{"a", "", "b", ""}));
    // With true, empty parts are dropped.
    EXPECT_EQ(Split("__a__b", "_", true), (List{"a", "b"}));
    EXPECT_EQ(Split("", ","), List{""});
    EXPECT_EQ(Join(", ", {"a", "", "b"}), "a, , b");
    // Goes from left to right without overlap: the first two letters become "b" and the third
    // stays.
    EXPECT_EQ(Replace("aaa", "aa", "b"), "ba");
    // The wide Japanese space counts as white space at the ends, while a space inside stays.
    EXPECT_EQ(Trim("\u3000 あ い\n"), "あ い");
    EXPECT_EQ(Trim("\u3000 "), "");
    EXPECT_TRUE(IsBlank("\t\u3000"));
    // Only ASCII letters are raised.
    EXPECT_EQ(ToUpper("aé1"), "Aé1");
}
