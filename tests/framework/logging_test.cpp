/*
 * These tests pin what the logging front end hands to its sink: the header and text of a block,
 * the filling of holes, the filters by level and switch, and the report of an exception or a
 * measured time. Most of them call the static functions and then read the captured pairs of level
 * and text. Last() gives the message without its header, while lines.back() shows the pair as it
 * arrived. The tests at the end check error codes and the search for a root cause, on which the
 * exception report relies.
 */
#include "framework/core/logging.h"

#include <gtest/gtest.h>

#include "engine/core/date_time.h"
#include "framework/core/exceptions.h"
#include "framework/core/time_it.h"
#include "tests/support/log_lines.h"

using namespace Brindle;

namespace {

struct Logged : testing::Test, LogLines {};

}

TEST(Logging, DropsEverythingUntilALoggerIsGiven)
{
    bool written = false;
    // The sink refers to a local variable, so the previous sink is put back before that variable
    // goes.
    const LogSink before = SetLogSink([&](LogLevel, std::string_view) { written = true; });
    Logging::LogCritical("lost");
    SetLogSink(before);
    EXPECT_FALSE(written);
    EXPECT_FALSE(Logging::IsEnabled(LogLevel::Critical));
}

TEST_F(Logged, WritesABlockWithLevelAndEvent)
{
    // Level names are padded to the width of the longest one here: "Warning" gets four spaces to
    // match the eleven letters of "Information", then one more stands before the bracket.
    Logging::LogInformation("Ready");
    EXPECT_EQ(lines.back(),
              std::pair(LogLevel::Information, std::string("<color=lime>[ 0: Information ]</color>\nReady\n\n")));
    Logging::LogWarning(AppLogEvents::Custom_Build_Event, "{0} items", 3);
    EXPECT_EQ(lines.back(),
              std::pair(LogLevel::Warning, std::string("<color=silver>[1000: Warning     ]</color>\n3 items\n\n")));
    // The sink is told Error for a critical message.
    Logging::LogCritical("x");
    EXPECT_EQ(lines.back().first, LogLevel::Error);
}

TEST_F(Logged, FillsHolesInOrderAndLeavesAPlainMessageAlone)
{
    // Holes are filled by position, whatever they are called: {0:N0} is the second hole and so
    // takes 1234, not "Mia". Doubled braces stand for one, and {x,3} pads 5 to three characters.
    Logging::LogInformation("{name} has {0:N0} of {{{x,3}}}", "Mia", 1234, 5);
    EXPECT_EQ(Last(), "Mia has 1,234 of {  5}");
    // Without arguments the text is not read as a format, so braces pass through untouched.
    Logging::LogInformation("{a}");
    EXPECT_EQ(Last(), "{a}");
    EXPECT_THROW(Logging::LogInformation("{0} {1}", 1), FormatException);
}

TEST_F(Logged, DropsWhatIsBelowTheMinimumOrSwitchedOff)
{
    Logging::LogDebug("no");
    Logging::Log("no {0}", 1);
    EXPECT_TRUE(lines.empty());
    Logging::SetMinimumLevel(LogLevel::Debug);
    Logging::Log("yes {0}", 1);
    EXPECT_EQ(Last(), "yes 1");

    Logging::SetMinimumLevel(LogLevel::None);
    Logging::LogCritical("no");
    Logging::Log(LogLevel::None, "formatted, never written");
    // This overload, given a state and its formatter, is written even though the minimum is None.
    Logging::Log(
        LogLevel::Trace, EventId(), 7, {},
        +[](const int& state, const std::exception_ptr&) { return "state " + std::to_string(state); });
    EXPECT_EQ(Last(), "state 7");
    EXPECT_EQ(lines.size(), 2u);

    HostDebugConsole::SetEnabled(false);
    EXPECT_EQ(lines.back().second, "Log Enable=False");
    Logging::SetMinimumLevel(LogLevel::Trace);
    Logging::LogCritical("no");
    EXPECT_FALSE(Logging::IsEnabled(LogLevel::Critical));
    // Switching on again writes nothing, so three lines remain: "yes 1", "state 7" and the notice
    // of switching off.
    HostDebugConsole::SetEnabled(true);
    EXPECT_EQ(lines.size(), 3u);
}

TEST_F(Logged, NamesAnErrorAndItsRoot)
{
    // The braces in this message show that the text of an exception is not taken for a format.
    const auto root = std::make_exception_ptr(std::runtime_error("no {0} network"));
    const auto middle = std::make_exception_ptr(InvalidOperationException("b", root));
    const auto error = std::make_exception_ptr(BrindleMaintenanceException("a", middle));
    Logging::LogException(error);
    EXPECT_EQ(Last(),
              "例外 (Exception=BrindleMaintenanceException, Root Exception=runtime_error, Message=no {0} network)");
    Logging::LogException("Login", middle);
    EXPECT_EQ(
        Last(),
        "Login\n例外 (Exception=InvalidOperationException, Root Exception=runtime_error, Message=no {0} network)");
    EXPECT_EQ(lines.back().first, LogLevel::Error);
}

TEST_F(Logged, TellsHowLongSomethingTook)
{
    // The clock function captures nothing, so the time it returns must be static.
    static DateTime now(2024, 4, 1);
    SetUtcClock([] { return now; });
    Logging::SetMinimumLevel(LogLevel::None);
    {
        const auto watch = HostTimeIt::Create("Load");
        // Both copies belong to one measurement, which is reported once, when the scope has ended.
        const auto copy = watch;
        now += TimeSpan::FromSeconds(1.5);
        EXPECT_EQ(watch.Elapsed(), TimeSpan::FromSeconds(1.5));
    }
    // The clock is put back after the scope, because the report still reads the elapsed time
    // there.
    SetUtcClock(nullptr);
    EXPECT_EQ(Last(), "TimeIt [Load]: 00:00:01.5000000");
    EXPECT_EQ(lines.size(), 1u);
}

TEST(Exceptions, CarryTheirCode)
{
    BrindleMaintenanceException error("x");
    EXPECT_EQ(error.Message(), "x");
    EXPECT_EQ(error.HResult(), -999993);
    error.SetErrorCode(42);
    EXPECT_EQ(error.HResult(), 42);
    EXPECT_EQ(BrindleException().HResult(), -1000000);
    EXPECT_EQ(BrindleSessionTimeoutException().HResult(), -999989);
}

TEST(Exceptions, FindTheRootCause)
{
    const auto c = std::make_exception_ptr(FormatException("c"));
    const auto b = std::make_exception_ptr(BrindleException("b", c));
    const auto many = std::make_exception_ptr(AggregateException({b, std::make_exception_ptr(FormatException("d"))}));
    // The search goes from the aggregate through its first entry, b, to c and ignores "d".
    // Comparing the pointers asks for the same exception object, not for an equal message.
    for (const auto& error : {c, b, many}) EXPECT_EQ(GetRootCauseException(error), c);
    EXPECT_EQ(GetRootCauseMessage(many), "c");
}
