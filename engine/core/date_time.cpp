/*
 * Does the calendar, clock, zone and text work for dates and spans of time. Both are counts of
 * 100-nanosecond ticks, for dates from the start of year 1; DaysBefore and DayAt translate between
 * such counts and year, month and day. Writing walks a pattern with FillPattern, reading goes
 * through a Reader that remembers failure until the end. Zone conversions rest on LocalOffset,
 * which asks the C library for the zone that TZ names at that moment. The current time comes from
 * a clock that can be replaced, a setting shared by the whole process.
 */
#include "engine/core/date_time.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "engine/core/exception.h"
#include "engine/core/process.h"
#include "engine/core/text.h"

namespace engine {

namespace {

// Ticks from the start of year 1 to the start of 1970. The static_assert below checks it against
// DaysBefore.
constexpr std::int64_t UnixEpoch = 621'355'968'000'000'000;

struct CalendarDay {
    int year;
    int month;
    int day;
};

// Years are counted from March here, so that the leap day is the last of its year.
constexpr std::int64_t DaysBefore(CalendarDay date)
{
    // January and February belong to the year before. (153 * month + 2) / 5 gives the days before
    // a month counted from March: 0, 31, 61 and so on. The 306 at the end are the days from 1
    // March of year 0 to 1 January of year 1, which makes that day number 0.
    const int year = date.month > 2 ? date.year : date.year - 1;
    const int month = date.month > 2 ? date.month - 3 : date.month + 9;
    return year * 365 + year / 4 - year / 100 + year / 400 + (153 * month + 2) / 5 + date.day - 1 - 306;
}

// The inverse of DaysBefore, working in eras of 400 years, which have the same number of days.
constexpr CalendarDay DayAt(std::int64_t ticks)
{
    constexpr int daysOf400Years = 146'097;
    const int days = static_cast<int>(ticks / TimeSpan::TicksPerDay) + 306;
    const int era = days / daysOf400Years;
    const int left = days % daysOf400Years;
    // Takes out the leap days passed so far, so that dividing by 365 gives the year. For left =
    // 1460 this is (1460 - 1) / 365 = 3 and dayOfYear is 365, which comes out as 29 February of
    // year 4.
    const int year = (left - left / 1460 + left / 36524 - left / 146'096) / 365;
    const int dayOfYear = left - (365 * year + year / 4 - year / 100);
    // 0 is March, so 10 and 11 are January and February of the next calendar year.
    const int month = (5 * dayOfYear + 2) / 153;
    return {era * 400 + year + (month < 10 ? 0 : 1), month < 10 ? month + 3 : month - 9,
            dayOfYear - (153 * month + 2) / 5 + 1};
}

static_assert(DaysBefore({1, 1, 1}) == 0 && DaysBefore({1970, 1, 1}) * TimeSpan::TicksPerDay == UnixEpoch);

std::int64_t TicksOf(CalendarDay date, int hour, int minute, int second, int millisecond)
{
    // The month is checked before DaysInMonth is asked, which takes an unknown month for one of 31
    // days.
    const bool valid = date.year >= 1 && date.year <= 9999 && date.month >= 1 && date.month <= 12 && date.day >= 1 &&
                       date.day <= DateTime::DaysInMonth(date.year, date.month) && hour >= 0 && hour < 24 &&
                       minute >= 0 && minute < 60 && second >= 0 && second < 60 && millisecond >= 0 &&
                       millisecond < 1000;
    if (!valid) throw ArgumentOutOfRangeException("There is no such date or time.");
    return DaysBefore(date) * TimeSpan::TicksPerDay + TimeSpan(0, hour, minute, second, millisecond).Ticks();
}

TimeSpan Scale(double count, std::int64_t unit)
{
    const double ticks = std::round(count * static_cast<double>(unit));
    // Written as a negation so that NaN fails too. The bound lies just below the largest 64-bit
    // number, beyond which the cast would be undefined.
    if (!(std::abs(ticks) < 9.2233720368547e18)) throw OverflowException("The span of time is too long.");
    return TimeSpan(static_cast<std::int64_t>(ticks));
}

// Shifting by a zone can leave the calendar at either end. This stops at the end, where the
// constructor would throw.
DateTime Clamped(std::int64_t ticks, DateTimeKind kind)
{
    return DateTime(std::min(std::max<std::int64_t>(ticks, 0), DateTime::MaxValue.Ticks()), kind);
}

// How far the device's zone is ahead of UTC. The time "none" and others of long ago take the offset of 1970: what
// clocks showed before that is of no use here and is no whole number of minutes.
std::int64_t LocalOffset(std::int64_t utcTicks)
{
    const std::time_t seconds = std::max<std::int64_t>(utcTicks - UnixEpoch, 0) / TimeSpan::TicksPerSecond;
    std::tm parts{};
    // localtime_r need not look at TZ again by itself. Without this call the switch of zones in
    // TryConvertToZone could go unnoticed.
    tzset();
    localtime_r(&seconds, &parts);
    return parts.tm_gmtoff * TimeSpan::TicksPerSecond;
}

std::int64_t Read(clockid_t clock)
{
    std::timespec now{};
    clock_gettime(clock, &now);
    return now.tv_sec * TimeSpan::TicksPerSecond + now.tv_nsec / 100;
}

DateTime RealClock() { return DateTime(UnixEpoch + Read(CLOCK_REALTIME), DateTimeKind::Utc); }

// Must not be null, as UtcNow calls it unchecked; SetUtcClock puts RealClock in place of null.
UtcClock theClock = RealClock;

// Writes at least `digits` digits with leading zeros, and more if the value needs them: 5 with 2
// digits gives "05", 123 gives "123". The value must not be negative, so callers strip the sign.
void AppendNumber(std::string& text, std::int64_t value, int digits)
{
    char buffer[20];
    int count = 0;
    for (; count < digits || value > 0; value /= 10) buffer[count++] = static_cast<char>('0' + value % 10);
    while (count > 0) text += buffer[--count];
}

// Cuts off and doesn't round: 1234567 ticks with 3 digits are divided by 10,000 and give "123".
void AppendFraction(std::string& text, std::int64_t ticks, int digits)
{
    std::int64_t unit = TimeSpan::TicksPerSecond;
    for (int i = 0; i < digits && unit > 1; ++i) unit /= 10;
    AppendNumber(text, ticks % TimeSpan::TicksPerSecond / unit, digits);
}

// Walks a pattern: each run of one letter goes to `part`, which says whether it knows the letter.
template<class Part> std::string FillPattern(std::string_view pattern, Part part)
{
    std::string text;
    for (std::size_t at = 0; at < pattern.size();) {
        // The end of the run of equal letters. In "hh:mm" the runs are "hh", ":" and "mm".
        const auto end = std::min(pattern.find_first_not_of(pattern[at], at), pattern.size());
        if (part(text, pattern[at], static_cast<int>(end - at))) {
            at = end;
        } else {
            // Whatever `part` doesn't know is literal text. The call has to move `at` forward, or
            // the loop would not end.
            AppendLiteral(text, pattern, at);
        }
    }
    return text;
}

// Reads a text piece by piece. Once something doesn't fit, all that follows fails too.
class Reader {
public:
    explicit Reader(std::string_view text) : _text(text) {}

    bool Take(char c)
    {
        if (!_text.starts_with(c)) return false;
        _text.remove_prefix(1);
        return true;
    }

    void Expect(char c) { _ok = Take(c) && _ok; }

    bool SkipBlanks()
    {
        bool any = false;
        while (Take(' ')) any = true;
        return any;
    }

    // Reads up to maxDigits digits and leaves further ones for the next step, which then usually
    // fails on them. No digit at all is a failure. The value is returned even so, and callers look
    // at Ok once at the end.
    int Number(int maxDigits)
    {
        int value = 0, digits = 0;
        for (; digits < maxDigits && IsDigit(); ++digits, _text.remove_prefix(1)) value = value * 10 + _text[0] - '0';
        _ok = _ok && digits > 0;
        _digits = digits;
        return value;
    }

    int DigitsOfLast() const { return _digits; }

    std::int64_t Fraction()
    {
        // The digits are scaled up to ticks: "5" is one digit, so it is multiplied by 10 six times
        // and gives 5,000,000 ticks, half a second. Digits after the seventh are dropped.
        std::int64_t ticks = Number(7);
        for (int i = _digits; i < 7; ++i) ticks *= 10;
        while (IsDigit()) _text.remove_prefix(1);
        return ticks;
    }

    bool IsDigit() const { return !_text.empty() && _text[0] >= '0' && _text[0] <= '9'; }
    bool AtEnd() const { return _text.empty(); }
    void Fail() { _ok = false; }
    bool Ok() const { return _ok; }

private:
    std::string_view _text;
    int _digits = 0;
    bool _ok = true;
};

}

TimeSpan TimeSpan::FromDays(double count) { return Scale(count, TicksPerDay); }
TimeSpan TimeSpan::FromHours(double count) { return Scale(count, TicksPerHour); }
TimeSpan TimeSpan::FromMinutes(double count) { return Scale(count, TicksPerMinute); }
TimeSpan TimeSpan::FromSeconds(double count) { return Scale(count, TicksPerSecond); }

std::string TimeSpan::ToString(std::string_view format) const
{
    // The parts come without a sign. The default format below writes it itself; with a format of
    // their own, callers have to add it, as DateTime::ToIso does.
    const auto part = [this](std::string& text, char letter, int count) {
        switch (letter) {
            case 'd':
                AppendNumber(text, std::abs(Days()), count);
                return true;
            case 'h':
                AppendNumber(text, std::abs(Hours()), count);
                return true;
            case 'm':
                AppendNumber(text, std::abs(Minutes()), count);
                return true;
            case 's':
                AppendNumber(text, std::abs(Seconds()), count);
                return true;
            case 'f':
                AppendFraction(text, std::abs(_ticks % TicksPerSecond), count);
                return true;
            default:
                return false;
        }
    };
    if (!format.empty() && format != "c") return FillPattern(format, part);

    std::string text = _ticks < 0 ? "-" : "";
    // Days appear only when there are some: 26 hours give "1.02:00:00", 2 hours give "02:00:00".
    if (Days() != 0) text += FillPattern("d.", part);
    return text += FillPattern(_ticks % TicksPerSecond == 0 ? "hh:mm:ss" : "hh:mm:ss.fffffff", part);
}

bool TimeSpan::TryParse(std::string_view text, TimeSpan& result)
{
    Reader in(text);
    in.SkipBlanks();
    const bool negative = in.Take('-');
    // Days or hours; what follows decides. A point makes it days, a colon makes it hours, and the
    // end of the text makes it days as well.
    const int first = in.Number(8);
    const bool hasDays = in.Take('.');
    std::int64_t days = hasDays ? first : 0;
    std::int64_t ticks = 0;
    if (!hasDays && (in.SkipBlanks() || in.AtEnd())) {
        days = first;  // a number alone counts days
    } else {
        const int hours = hasDays ? in.Number(2) : first;
        in.Expect(':');
        const int minutes = in.Number(2);
        const int seconds = in.Take(':') ? in.Number(2) : 0;
        if (in.Take('.')) ticks = in.Fraction();
        // Hours stop at 23 even without days, so a full day is written "1.00:00" and "24:00" is
        // refused.
        if (hours > 23 || minutes > 59 || seconds > 59) in.Fail();
        ticks += TimeSpan(hours, minutes, seconds).Ticks();
        in.SkipBlanks();
    }
    // The - 1 leaves room for the time of day that is added next, so the sum can't overflow. On
    // failure result keeps its value.
    if (!in.Ok() || !in.AtEnd() || days > INT64_MAX / TicksPerDay - 1) return false;
    ticks += days * TicksPerDay;
    result = TimeSpan(negative ? -ticks : ticks);
    return true;
}

TimeSpan TimeSpan::Parse(std::string_view text)
{
    TimeSpan result;
    if (!TryParse(text, result)) throw FormatException("\"" + std::string(text) + "\" is not a span of time.");
    return result;
}

DateTime::DateTime(std::int64_t ticks, DateTimeKind kind) : _ticks(ticks), _kind(kind)
{
    // The other constructors pass checked parts through TicksOf; this one guards bare tick counts,
    // including those that Add works out.
    if (ticks < 0 || ticks > MaxValue._ticks) throw ArgumentOutOfRangeException("The date lies outside the calendar.");
}

DateTime::DateTime(int year, int month, int day, DateTimeKind kind) : DateTime(year, month, day, 0, 0, 0, 0, kind) {}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, DateTimeKind kind)
    : DateTime(year, month, day, hour, minute, second, 0, kind)
{
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond, DateTimeKind kind)
    : _ticks(TicksOf({year, month, day}, hour, minute, second, millisecond)), _kind(kind)
{
}

void SetUtcClock(UtcClock clock) { theClock = clock ? clock : RealClock; }

// With the real clock this counts from a start the system chooses and doesn't jump when the
// device's time is set, so differences are what counts. With a replaced clock it follows that
// clock, so both move together.
TimeSpan Uptime() { return theClock == RealClock ? TimeSpan(Read(CLOCK_MONOTONIC)) : theClock() - DateTime(UnixEpoch); }

DateTime DateTime::UtcNow() { return theClock(); }
DateTime DateTime::Now() { return UtcNow().ToLocalTime(); }

int DateTime::DaysInMonth(int year, int month)
{
    // 2000 has 29 days in February and 1900 has 28, as full centuries need to be divisible by 400.
    if (month == 2) return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0) ? 29 : 28;
    return month == 4 || month == 6 || month == 9 || month == 11 ? 30 : 31;
}

int DateTime::Year() const { return DayAt(_ticks).year; }
int DateTime::Month() const { return DayAt(_ticks).month; }
int DateTime::Day() const { return DayAt(_ticks).day; }

DateTime DateTime::Add(TimeSpan span) const
{
    std::int64_t ticks = 0;
    // An overflow becomes -1, which the constructor refuses like other ticks outside the calendar.
    if (__builtin_add_overflow(_ticks, span.Ticks(), &ticks)) ticks = -1;
    return DateTime(ticks, _kind);
}

DateTime DateTime::AddMonths(int count) const
{
    const CalendarDay date = DayAt(_ticks);
    // Months counted from year 0, so 12 is January of year 1. 31 January 2023 plus one month is
    // 24276 + 1 = 24277, which splits into 2023 and February; the day is then cut to 28.
    const std::int64_t months = date.year * 12 + date.month - 1 + std::int64_t(count);
    if (months < 12 || months >= 10'000 * 12) throw ArgumentOutOfRangeException("The date lies outside the calendar.");
    const int year = static_cast<int>(months / 12);
    const int month = static_cast<int>(months % 12) + 1;
    return DateTime(year, month, std::min(date.day, DaysInMonth(year, month)), _kind) + TimeOfDay();
}

// A time of unspecified kind counts as local here, while ToLocalTime takes it for UTC.
DateTime DateTime::ToUniversalTime() const
{
    if (_kind == DateTimeKind::Utc) return *this;
    const std::int64_t guess = _ticks - LocalOffset(_ticks);  // right but for the hours around a change of the clocks
    // LocalOffset expects UTC, so the offset is looked up again at the guess. Say a zone goes from
    // +1 to +2 at 01:00 UTC: local 01:30 first finds +2 and gives the guess 23:30, where +1 holds,
    // so the result is 00:30.
    return Clamped(_ticks - LocalOffset(guess), DateTimeKind::Utc);
}

DateTime DateTime::ToLocalTime() const
{
    return _kind == DateTimeKind::Local ? *this : Clamped(_ticks + LocalOffset(_ticks), DateTimeKind::Local);
}

std::string DateTime::ToString(std::string_view format) const
{
    if (format.empty()) format = "yyyy/MM/dd HH:mm:ss";
    // A lone "d" means the short date, not the day of the month.
    if (format == "d") format = "yyyy/MM/dd";
    const CalendarDay date = DayAt(_ticks);
    return FillPattern(format, [&](std::string& text, char letter, int count) {
        switch (letter) {
            case 'y':
                // One or two letters give the year within its century, three or more the whole
                // year.
                AppendNumber(text, count > 2 ? date.year : date.year % 100, count);
                return true;
            case 'M':
                AppendNumber(text, date.month, count);
                return true;
            case 'd':
                AppendNumber(text, date.day, count);
                return true;
            case 'H':
                AppendNumber(text, Hour(), count);
                return true;
            case 'h':
                // Twelve-hour clock: hour 0 gives 11 % 12 + 1 = 12, hour 13 gives 24 % 12 + 1 = 1.
                AppendNumber(text, (Hour() + 11) % 12 + 1, count);
                return true;
            case 'm':
                AppendNumber(text, Minute(), count);
                return true;
            case 's':
                AppendNumber(text, Second(), count);
                return true;
            case 'f':
                AppendFraction(text, _ticks, count);
                return true;
            default:
                return false;
        }
    });
}

std::string DateTime::ToIso() const
{
    std::string text = ToString("yyyy-MM-ddTHH:mm:ss");
    // The fraction is written only when it isn't zero, so cutting the zeros stops at one of its
    // digits: ".5000000" becomes ".5".
    if (_ticks % TimeSpan::TicksPerSecond != 0) {
        text += ToString(".fffffff");
        text.erase(text.find_last_not_of('0') + 1);
    }
    if (_kind == DateTimeKind::Utc) text += 'Z';
    if (_kind == DateTimeKind::Local) {
        // The same two steps as in ToUniversalTime, so the offset written is the one that
        // conversion uses. Unspecified times get no mark at all.
        const TimeSpan offset(LocalOffset(_ticks - LocalOffset(_ticks)));
        text += (offset < TimeSpan::Zero ? '-' : '+') + offset.ToString("hh:mm");
    }
    return text;
}

bool DateTime::TryParse(std::string_view text, DateTime& result)
{
    Reader in(text);
    in.SkipBlanks();
    CalendarDay date{};
    date.year = in.Number(4);
    // The length of the first number decides the order: "2024-03-05" starts with the year,
    // "03/05/2024" with the month. The separator has to be the same both times.
    const bool yearFirst = in.DigitsOfLast() > 2;
    const char separator = in.Take('-') ? '-' : '/';
    if (separator == '/') in.Expect('/');
    date.month = in.Number(2);
    in.Expect(separator);
    date.day = in.Number(yearFirst ? 2 : 4);
    if (!yearFirst) {
        if (in.DigitsOfLast() != 4) in.Fail();
        // The numbers were read into the wrong places: the third is the year, the first the month,
        // the second the day.
        date = {date.day, date.year, date.month};
    }

    int hour = 0, minute = 0, second = 0;
    std::int64_t fraction = 0;
    if ((in.SkipBlanks() || in.Take('T')) && in.IsDigit()) {
        hour = in.Number(2);
        in.Expect(':');
        minute = in.Number(2);
        if (in.Take(':')) second = in.Number(2);
        if (in.Take('.')) fraction = in.Fraction();
        in.SkipBlanks();
    }
    DateTimeKind kind = DateTimeKind::Unspecified;
    std::int64_t offset = 0;
    if (in.Take('Z')) {
        kind = DateTimeKind::Utc;
    } else if (const bool ahead = in.Take('+'); ahead || in.Take('-')) {
        // A text with an offset is turned into the device's own time. The offset may be "+09:00",
        // "+0900" or "+09".
        kind = DateTimeKind::Local;
        const int hours = in.Number(2);
        in.Take(':');
        offset = TimeSpan(hours, in.IsDigit() ? in.Number(2) : 0, 0).Ticks() * (ahead ? 1 : -1);
    }
    in.SkipBlanks();
    const bool valid = in.Ok() && in.AtEnd() && date.year >= 1 && date.month >= 1 && date.month <= 12 &&
                       date.day >= 1 && date.day <= DaysInMonth(date.year, date.month) && hour < 24 && minute < 60 &&
                       second < 60;
    // Has to come before TicksOf, which throws for a date that doesn't exist.
    if (!valid) return false;

    const std::int64_t ticks = TicksOf(date, hour, minute, second, 0) + fraction;
    // 12:00 with +09:00 is 03:00 UTC, to which the device's offset is added. Without an offset in
    // the text, ticks are used as they stand.
    const std::int64_t utc = ticks - offset;
    result = kind == DateTimeKind::Local ? Clamped(utc + LocalOffset(utc), kind) : DateTime(ticks, kind);
    return true;
}

DateTime DateTime::Parse(std::string_view text)
{
    DateTime result;
    if (!TryParse(text, result)) throw FormatException("\"" + std::string(text) + "\" is not a valid date.");
    return result;
}

bool TryConvertToZone(const DateTime& time, const std::string& zone, DateTime& result)
{
    const DateTime utc = time.ToUniversalTime();
    if (zone == "UTC") {
        result = utc;
        return true;
    }
    // The game's own zone is known on every device, whatever its zone database holds.
    if (zone == "Tokyo Standard Time" || zone == "Asia/Tokyo") {
        // Japan keeps no summer time, so a fixed nine hours will do. The result is neither UTC nor
        // device time, hence the unspecified kind.
        result = Clamped(utc.Ticks() + 9 * TimeSpan::TicksPerHour, DateTimeKind::Unspecified);
        return true;
    }
    std::error_code ignored;
    // The name becomes part of a path, so it must stay below the zone folder. The file has to
    // exist because the C library quietly takes an unknown zone for UTC, which would look like a
    // success.
    if (zone.empty() || zone[0] == '/' || zone.find("..") != zone.npos ||
        !std::filesystem::is_regular_file("/usr/share/zoneinfo/" + zone, ignored)) {
        return false;
    }
    // TZ belongs to the whole process, so it is changed just for the one lookup and put back at
    // once. The next LocalOffset reads the restored value through its tzset.
    const auto own = GetVariable("TZ");
    SetVariable("TZ", ":" + zone);
    const std::int64_t offset = LocalOffset(utc.Ticks());
    SetVariable("TZ", own);
    result = Clamped(utc.Ticks() + offset, DateTimeKind::Unspecified);
    return true;
}

}
