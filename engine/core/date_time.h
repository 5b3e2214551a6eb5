#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

// Dates and spans of time, counted in ticks of 100 nanoseconds. The year 1 is a date like any other: it stands for
// "none".
namespace engine {

class TimeSpan {
public:
    static constexpr std::int64_t TicksPerMillisecond = 10'000;
    static constexpr std::int64_t TicksPerSecond = 1000 * TicksPerMillisecond;
    static constexpr std::int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr std::int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr std::int64_t TicksPerDay = 24 * TicksPerHour;

    static const TimeSpan Zero;
    static const TimeSpan MinValue;
    static const TimeSpan MaxValue;

    constexpr TimeSpan() = default;
    explicit constexpr TimeSpan(std::int64_t ticks) : _ticks(ticks) {}
    constexpr TimeSpan(int hours, int minutes, int seconds) : TimeSpan(0, hours, minutes, seconds) {}
    constexpr TimeSpan(int days, int hours, int minutes, int seconds, int milliseconds = 0)
        : _ticks(days * TicksPerDay + hours * TicksPerHour + minutes * TicksPerMinute + seconds * TicksPerSecond +
                 milliseconds * TicksPerMillisecond)
    {
    }

    // Rounded to the nearest tick; what does not fit throws OverflowException.
    static TimeSpan FromDays(double count);
    static TimeSpan FromHours(double count);
    static TimeSpan FromMinutes(double count);
    static TimeSpan FromSeconds(double count);

    constexpr std::int64_t Ticks() const { return _ticks; }

    // The parts carry the sign of the whole: -25 h is -1 day and -1 hour.
    constexpr int Days() const { return static_cast<int>(_ticks / TicksPerDay); }
    constexpr int Hours() const { return static_cast<int>(_ticks / TicksPerHour % 24); }
    constexpr int Minutes() const { return static_cast<int>(_ticks / TicksPerMinute % 60); }
    constexpr int Seconds() const { return static_cast<int>(_ticks / TicksPerSecond % 60); }
    constexpr int Milliseconds() const { return static_cast<int>(_ticks / TicksPerMillisecond % 1000); }

    constexpr double TotalDays() const { return static_cast<double>(_ticks) / TicksPerDay; }
    constexpr double TotalMinutes() const { return static_cast<double>(_ticks) / TicksPerMinute; }
    constexpr double TotalSeconds() const { return static_cast<double>(_ticks) / TicksPerSecond; }
    constexpr double TotalMilliseconds() const { return static_cast<double>(_ticks) / TicksPerMillisecond; }

    constexpr TimeSpan operator-() const { return TimeSpan(-_ticks); }
    constexpr TimeSpan operator+(TimeSpan other) const { return TimeSpan(_ticks + other._ticks); }
    constexpr TimeSpan operator-(TimeSpan other) const { return TimeSpan(_ticks - other._ticks); }
    constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }
    constexpr auto operator<=>(const TimeSpan&) const = default;

    // "[-][d.]hh:mm:ss[.fffffff]", which Parse reads back; with a pattern such as "h\:mm\:ss" the parts without a sign.
    std::string ToString() const { return ToString({}); }
    std::string ToString(std::string_view format) const;
    static TimeSpan Parse(std::string_view text);
    static bool TryParse(std::string_view text, TimeSpan& result);

    // How records keep it.
    friend std::string ToText(const TimeSpan& span) { return span.ToString(); }
    friend bool FromText(std::string_view text, TimeSpan& span) { return TryParse(text, span); }

private:
    std::int64_t _ticks = 0;
};

inline constexpr TimeSpan TimeSpan::Zero{};
inline constexpr TimeSpan TimeSpan::MinValue{INT64_MIN};
inline constexpr TimeSpan TimeSpan::MaxValue{INT64_MAX};

enum class DateTimeKind : std::uint8_t { Unspecified, Utc, Local };
enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

// A point in time as a calendar shows it. The kind tells whose calendar; comparing and subtracting ignore it.
class DateTime {
public:
    static const DateTime MinValue;
    static const DateTime MaxValue;

    constexpr DateTime() = default;
    explicit DateTime(std::int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified);
    DateTime(int year, int month, int day, DateTimeKind kind = DateTimeKind::Unspecified);
    DateTime(int year, int month, int day, int hour, int minute, int second,
             DateTimeKind kind = DateTimeKind::Unspecified);
    DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond,
             DateTimeKind kind = DateTimeKind::Unspecified);

    static DateTime UtcNow();  // the device's clock
    static DateTime Now();     // the same in the device's time zone
    static DateTime Today() { return Now().Date(); }
    static int DaysInMonth(int year, int month);

    constexpr std::int64_t Ticks() const { return _ticks; }
    constexpr DateTimeKind Kind() const { return _kind; }
    int Year() const;
    int Month() const;
    int Day() const;
    constexpr int Hour() const { return TimeOfDay().Hours(); }
    constexpr int Minute() const { return TimeOfDay().Minutes(); }
    constexpr int Second() const { return TimeOfDay().Seconds(); }
    constexpr engine::DayOfWeek DayOfWeek() const
    {
        return static_cast<engine::DayOfWeek>((_ticks / TimeSpan::TicksPerDay + 1) % 7);
    }
    constexpr DateTime Date() const { return {_ticks - _ticks % TimeSpan::TicksPerDay, _kind, {}}; }
    constexpr TimeSpan TimeOfDay() const { return TimeSpan(_ticks % TimeSpan::TicksPerDay); }

    // A result outside the calendar throws ArgumentOutOfRangeException.
    DateTime Add(TimeSpan span) const;
    DateTime AddTicks(std::int64_t count) const { return Add(TimeSpan(count)); }
    DateTime AddSeconds(double count) const { return Add(TimeSpan::FromSeconds(count)); }
    DateTime AddMinutes(double count) const { return Add(TimeSpan::FromMinutes(count)); }
    DateTime AddHours(double count) const { return Add(TimeSpan::FromHours(count)); }
    DateTime AddDays(double count) const { return Add(TimeSpan::FromDays(count)); }
    DateTime AddMonths(int count) const;  // the 31st becomes the last day of a shorter month

    DateTime operator+(TimeSpan span) const { return Add(span); }
    DateTime operator-(TimeSpan span) const { return Add(-span); }
    DateTime& operator+=(TimeSpan span) { return *this = Add(span); }
    DateTime& operator-=(TimeSpan span) { return *this = Add(-span); }
    constexpr TimeSpan operator-(const DateTime& other) const { return TimeSpan(_ticks - other._ticks); }
    constexpr bool operator==(const DateTime& other) const { return _ticks == other._ticks; }
    constexpr auto operator<=>(const DateTime& other) const { return _ticks <=> other._ticks; }

    // An unspecified time counts as local here, and as UTC when a local one is asked for.
    DateTime ToUniversalTime() const;
    DateTime ToLocalTime() const;
    static constexpr DateTime SpecifyKind(const DateTime& time, DateTimeKind kind) { return {time._ticks, kind, {}}; }

    // "2024/04/01 09:05:00", which Parse reads back, or by a pattern such as "MM/dd HH時"; "d" is the date alone.
    std::string ToString() const { return ToString({}); }
    std::string ToString(std::string_view format) const;
    std::string ToIso() const;  // "2024-04-01T09:05:00.5Z"; the kind survives

    // Year first, with - or /, or month/day/year; then perhaps a time, a fraction and a zone. "Z" gives UTC, an offset
    // the device's local time, none an unspecified kind.
    static DateTime Parse(std::string_view text);
    static bool TryParse(std::string_view text, DateTime& result);

    // How records keep it.
    friend std::string ToText(const DateTime& time) { return time.ToIso(); }
    friend bool FromText(std::string_view text, DateTime& time) { return TryParse(text, time); }

private:
    struct Trusted {};
    constexpr DateTime(std::int64_t ticks, DateTimeKind kind, Trusted) : _ticks(ticks), _kind(kind) {}

    std::int64_t _ticks = 0;
    DateTimeKind _kind = DateTimeKind::Unspecified;
};

inline constexpr DateTime DateTime::MinValue{};
inline constexpr DateTime DateTime::MaxValue{3'155'378'975'999'999'999, DateTimeKind::Unspecified, {}};

// The time in the zone with this id ("Asia/Tokyo", "Tokyo Standard Time"), or false if the device doesn't know the
// zone. A time that is not UTC counts as local.
bool TryConvertToZone(const DateTime& time, const std::string& zone, DateTime& result);

// For measuring: since the system started, whatever happens to the date meanwhile.
TimeSpan Uptime();

// Where the device's time comes from: tests put their own in its place, and measuring follows it. None brings the real
// clocks back.
using UtcClock = DateTime (*)();
void SetUtcClock(UtcClock clock);

}
