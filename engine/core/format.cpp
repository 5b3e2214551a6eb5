// Numbers and texts by a format that is only known at run time. A number is first taken apart into decimal digits;
// everything after that, rounding included, works on these, so that 1.005 shows as 1.01 wherever the game runs.

#include <algorithm>
#include <charconv>
#include <cmath>
#include <type_traits>
#include <utility>

#include "engine/core/exception.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"

namespace engine {

namespace {

// More than Digits can hold, so as a limit it means no rounding and no cut.
constexpr int AllDigits = 99;

struct Digits {
    bool negative = false;
    char digits[24] = {};  // without leading zeros
    int count = 0;
    int point = 0;  // how many of them stand before the decimal point; may lie outside

    char At(int place) const { return place >= 0 && place < count ? digits[place] : '0'; }

    // Half goes away from zero.
    void Round(int decimals)
    {
        // How many digits stay. At 0 the first digit alone decides, so 0.5 without decimals
        // becomes 1; below 0 the value is too small to count and becomes zero.
        const int keep = point + decimals;
        if (keep >= count) return;
        const bool up = keep >= 0 && digits[keep] >= '5';
        count = std::max(keep, 0);
        if (up) {
            // Nines turn to zeros and are dropped while the carry moves left: 1.296 to two
            // decimals becomes "13", that is 1.3. If nothing but nines is left, as with 9.996, a
            // single 1 remains and the point moves right, which gives 10.
            int place = count - 1;
            while (place >= 0 && digits[place] == '9') --place;
            count = place + 1;
            if (place >= 0) {
                ++digits[place];
            } else {
                digits[0] = '1';
                count = 1;
                ++point;
            }
        }
        while (count > 0 && digits[count - 1] == '0') --count;
        // This clears the sign as well, so -0.001 with two decimals shows as 0.00 without a minus.
        if (count == 0) *this = {};
    }
};

Digits Take(std::uint64_t value, bool negative)
{
    Digits d{negative};
    // to_chars would write "0" for zero, but zero is kept as no digits at all.
    if (value != 0)
        d.count = d.point = static_cast<int>(std::to_chars(d.digits, std::end(d.digits), value).ptr - d.digits);
    return d;
}

template<class T> Digits TakeFraction(T value)
{
    const T size = std::abs(value);
    // Whole numbers keep their exact digits: the float 123456792 would otherwise come out as
    // 123456790, its shortest form. The limit keeps the cast within 64 bits. The value must be
    // finite, since the search for 'e' below would find none in "inf".
    if (size < T(9e18) && size == std::floor(size)) return Take(static_cast<std::uint64_t>(size), value < 0);

    char text[40];  // "1.2345e-07", as short as it can be
    const char* end = std::to_chars(text, std::end(text), size, std::chars_format::scientific).ptr;
    Digits d{value < 0};
    const char* at = text;
    for (; *at != 'e'; ++at) {
        if (*at != '.') d.digits[d.count++] = *at;
    }
    // from_chars accepts a minus but no plus, so only the plus is skipped.
    at += at[1] == '+' ? 2 : 1;
    std::from_chars(at, end, d.point);
    // Scientific form has one digit before its point, while Digits counts from before the first:
    // 1.2345e-07 gives point -6.
    ++d.point;
    return d;
}

// The count of zeros stands for the least number of places on either side of the point.
void Append(std::string& text, const Digits& d, int wholeZeros, int zeros, int decimals, bool grouped)
{
    if (d.negative) text += '-';
    // Counts the places left before the point, where At supplies zeros beyond the digits: 5 with
    // three wholeZeros gives 005. A comma follows when a multiple of three places remains, as
    // after the 1 and the 4 in 1,234,567.
    for (int left = std::max(d.point, wholeZeros); left > 0; --left) {
        text += d.At(d.point - left);
        if (grouped && left > 1 && left % 3 == 1) text += ',';
    }
    // As many decimals as the number has, but at least zeros and at most decimals. If that leaves
    // none, the point goes too.
    const int shown = std::max(zeros, std::min(decimals, d.count - d.point));
    if (shown <= 0) return;
    text += '.';
    for (int place = 0; place < shown; ++place) text += d.At(d.point + place);
}

// What arithmetic leaves behind the digits that a type holds for sure is not shown: 0.1 + 0.2 is 0.3.
void AppendPlain(std::string& text, Digits d, int significant)
{
    // Only numbers with decimals are rounded, to this many digits in total; whole ones keep them
    // all.
    if (d.count > d.point) d.Round(significant - d.point);
    // Plain from 0.0001 (point -3) up to 20 places before the point; 0.00001 becomes 1E-05.
    if (d.point > -4 && d.point <= 20) return Append(text, d, 1, 0, AllDigits, false);

    // Setting the point behind the first digit leaves the rest as exponent: 0.00000015 has point
    // -6, so it shows as 1.5E-07.
    const int exponent = std::exchange(d.point, 1) - 1;
    Append(text, d, 1, 0, AllDigits, false);
    text += exponent < 0 ? "E-" : "E+";
    text += FormatNumber(std::abs(exponent), "D2");
}

[[noreturn]] void Refuse(std::string_view format)
{
    throw FormatException("The format \"" + std::string(format) + "\" is not valid.");
}

// "約#,0.00枚": what stands before and behind the places is copied.
void AppendPattern(std::string& text, Digits d, std::string_view pattern)
{
    std::string before, behind;
    int whole = 0, wholeZeros = 0, decimals = 0, zeros = 0;
    bool grouped = false, point = false, ended = false;
    for (std::size_t at = 0; at < pattern.size();) {
        const char c = pattern[at];
        const bool started = whole + decimals > 0 || point;
        if (c == '0' || c == '#') {
            // The places must be in one piece: "0x0" is refused, because the x has ended them.
            if (ended) Refuse(pattern);
            if (point) {
                ++decimals;
                if (c == '0') zeros = decimals;
            } else {
                ++whole;
                // From the first 0 on, a # counts as a zero too, so "0##" asks for at least three
                // places.
                if (c == '0' || wholeZeros > 0) ++wholeZeros;
            }
            ++at;
        } else if (c == '.' && !point && !ended) {
            point = true;
            ++at;
        } else if (c == ',' && started && !ended) {
            // One comma among the whole places groups all of them by threes, wherever it stands;
            // behind the point it has no effect.
            grouped = grouped || !point;
            ++at;
        } else {
            // Moving the point by two multiplies by 100, so 0.25 shows as 25%. Zero stays as it
            // is, since a point of 2 without digits would show as 00.
            if (c == '%') d.point += d.count > 0 ? 2 : 0;
            ended = started;
            // AppendLiteral has to move at past what it copies, as nothing else in this branch
            // does.
            AppendLiteral(started ? behind : before, pattern, at);
        }
    }
    // Rounding waits for the whole pattern, because a percent sign at its end still moves the
    // point.
    d.Round(decimals);
    // The minus goes before the leading text and is taken from the digits, so that Append doesn't
    // write it again. It is read after rounding, which may have removed it.
    if (std::exchange(d.negative, false)) text += '-';
    text += before;
    if (whole + decimals > 0) Append(text, d, wholeZeros, zeros, decimals, grouped);
    text += behind;
}

void AppendNumber(std::string& text, Digits d, std::string_view format, bool whole, int significant)
{
    if (format.empty()) return AppendPlain(text, d, significant);
    // Clearing this bit turns a small ASCII letter into a capital, so "n2" works like "N2".
    const int kind = format[0] & ~0x20;
    int places = -1;
    const char* end = format.data() + format.size();
    // A letter alone or with a number up to the end, such as "F2", names a format; anything else
    // is a pattern. A single unknown letter is therefore refused, not copied as text.
    const bool named = kind >= 'A' && kind <= 'Z' &&
                       (format.size() == 1 || std::from_chars(format.data() + 1, end, places).ptr == end);
    if (!named) return AppendPattern(text, d, format);

    if (kind == 'N' || kind == 'F') {
        if (places < 0) places = 2;
        d.Round(places);
        Append(text, d, 1, places, places, kind == 'N');
    } else if (kind == 'D' && whole) {
        Append(text, d, std::max(places, 1), 0, 0, false);
    } else if (kind == 'R') {
        AppendPlain(text, d, AllDigits);
    } else {
        Refuse(format);
    }
}

template<class T> void AppendFraction(std::string& text, T value, std::string_view format)
{
    if (std::isfinite(value)) {
        // Infinity and NaN must not get here, as they have no digits; they are written as words
        // whatever the format.
        AppendNumber(text, TakeFraction(value), format, false, std::is_same_v<T, float> ? 7 : 15);
    } else {
        text += std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
    }
}

}

void FormatArgument::AppendTo(std::string& text, std::string_view format) const
{
    switch (_kind) {
        case Kind::Text:
            text += _text;
            break;
        case Kind::Signed: {
            // Negating the unsigned copy also works for the smallest 64-bit number, whose size has
            // no signed counterpart.
            const auto size = static_cast<std::uint64_t>(_signed);
            AppendNumber(text, Take(_signed < 0 ? -size : size, _signed < 0), format, true, AllDigits);
            break;
        }
        case Kind::Unsigned:
            AppendNumber(text, Take(_unsigned, false), format, true, AllDigits);
            break;
        case Kind::Float:
            // Back in float, the shortest digits of 0.1f are 0.1; as a double they would be
            // 0.10000000149011612.
            AppendFraction(text, static_cast<float>(_double), format);
            break;
        case Kind::Double:
            AppendFraction(text, _double, format);
            break;
        case Kind::Object:
            text += _object.toString(_object.value, format);
            break;
    }
}

// Copies the text and replaces each "{index,width:format}", where width and format may be missing.
// Doubled braces give one brace; a single closing one is refused.
std::string FormatList(std::string_view format, const FormatArgument* arguments, std::size_t count)
{
    std::string text;
    text.reserve(format.size() + count * 8);
    const char* at = format.data();
    const char* const end = at + format.size();
    const auto number = [&](auto& value) {
        while (at != end && *at == ' ') ++at;
        const auto read = std::from_chars(at, end, value);
        if (read.ec != std::errc{}) Refuse(format);
        for (at = read.ptr; at != end && *at == ' ';) ++at;
    };
    while (at != end) {
        const char c = *at++;
        if (c != '{' && c != '}') {
            text += c;
            continue;
        }
        if (at != end && *at == c) {
            text += *at++;
            continue;
        }
        std::size_t index = 0;
        int width = 0;
        if (c == '}') Refuse(format);
        number(index);
        if (at != end && *at == ',') {
            ++at;
            number(width);
        }
        const char* how = at;
        // The argument's format ends at the next closing brace and so can't contain one.
        at = std::find(at, end, '}');
        if (at == end || (how != at && *how != ':')) Refuse(format);
        if (index >= count) {
            throw FormatException("The format \"" + std::string(format) + "\" asks for more than the " +
                                  std::to_string(count) + " given arguments.");
        }
        const std::size_t before = text.size();
        arguments[index].AppendTo(text, how == at ? std::string_view() : std::string_view(how + 1, at));
        ++at;
        if (width != 0) {
            // A positive width pads in front, a negative one behind: "{0,5}" with 42 gives three
            // spaces and 42. Clamping comes first, because the smallest int has no absolute value.
            // The length counts UTF-16 units, not bytes.
            const std::size_t wanted = std::abs(Clamp(width, -1000, 1000));
            const std::size_t length = Utf16Length(std::string_view(text).substr(before));
            if (wanted > length) text.insert(width > 0 ? before : text.size(), wanted - length, ' ');
        }
    }
    return text;
}

}
