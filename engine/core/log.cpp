/*
 * Passes each message to one exchangeable sink and then to the listeners registered at that time.
 * The sink, the listeners and the texts already told live in statics inside functions, made at
 * first use, so logging works even while other globals are being constructed.
 */
#include "engine/core/log.h"

#include <unistd.h>

#include <cstdio>
#include <mutex>
#include <set>
#include <utility>
#include <vector>

#include "engine/core/exception.h"
#include "engine/core/fields.h"
#include "engine/core/log_listener.h"
#include "engine/core/text.h"

namespace engine {

namespace {

// Colours as a terminal understands them; elsewhere their marks are left out.
std::string Painted(std::string_view message)
{
    static constexpr std::pair<std::string_view, std::string_view> marks[] = {
        {"<color=white>", "\x1b[97m"}, {"<color=silver>", "\x1b[37m"},  {"<color=lime>", "\x1b[92m"},
        {"<color=red>", "\x1b[91m"},   {"<color=magenta>", "\x1b[95m"}, {"</color>", "\x1b[0m"},
    };
    static const bool terminal = ::isatty(STDERR_FILENO) == 1;
    std::string text(message);
    for (const auto& [mark, code] : marks) text = Replace(text, mark, terminal ? code : "");
    return text;
}

void ToConsole(LogLevel level, std::string_view message)
{
    // Indexed by the number of the level, so the order must follow LogLevel. None has no entry and
    // must be turned away before the lookup.
    static constexpr const char* marks[] = {"", "", "", "warning: ", "error: ", "critical: "};
    if (level < LogLevel::Information || level == LogLevel::None) return;
    std::fputs((marks[static_cast<int>(level)] + Painted(message) + '\n').c_str(), stderr);
}

LogSink& Sink()
{
    static LogSink sink = ToConsole;
    return sink;
}

struct Audience {
    std::mutex mutex;
    std::vector<const LogListener*> listeners;
};
Audience& Listeners()
{
    static Audience all;
    return all;
}

std::set<std::string>& ToldOnce()
{
    static std::set<std::string> told;
    return told;
}

}

const EnumTable& NamesOf(Tag<LogLevel>)
{
    static const EnumTable table("Trace, Debug, Information, Warning, Error, Critical, None");
    return table;
}

LogSink SetLogSink(LogSink sink)
{
    ToldOnce().clear();
    // An empty sink is replaced here because calling an empty std::function throws; Log can thus
    // call the sink without asking.
    return std::exchange(Sink(), sink ? std::move(sink) : ToConsole);
}

LogListener::LogListener(LogSink heard) : _heard(std::move(heard))
{
    const std::lock_guard lock(Listeners().mutex);
    Listeners().listeners.push_back(this);
}

LogListener::~LogListener()
{
    const std::lock_guard lock(Listeners().mutex);
    std::erase(Listeners().listeners, this);
}

void Log(LogLevel level, std::string_view message)
{
    Sink()(level, message);
    // Held during the calls, so that a listener's destructor waits until nobody speaks to it. This
    // is also why a listener must not log: the mutex cannot be locked twice by one thread.
    const std::lock_guard lock(Listeners().mutex);
    for (const auto* listener : Listeners().listeners) listener->Hear(level, message);
}
void LogWarning(std::string_view message) { Log(LogLevel::Warning, message); }
void LogError(std::string_view message) { Log(LogLevel::Error, message); }

void LogError(std::string_view where, const std::exception_ptr& error)
{
    LogError(std::string(where) + ": " + Describe(error));
}

void LogOnce(LogLevel level, const std::string& message)
{
    // The text alone counts: the same one at another level stays silent.
    if (ToldOnce().insert(message).second) Log(level, message);
}

}
