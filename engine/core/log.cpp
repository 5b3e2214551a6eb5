#include "engine/core/log.h"

#include <cstdio>
#include <set>

#include "engine/core/exception.h"

namespace engine {

namespace {

void ToConsole(LogLevel level, std::string_view message)
{
    static constexpr const char* names[] = {"trace", "debug", "info", "warning", "error", "critical", ""};
    if (level >= LogLevel::Warning && level != LogLevel::None) {
        std::fprintf(stderr, "%s: %.*s\n", names[static_cast<int>(level)], static_cast<int>(message.size()),
                     message.data());
    }
}

LogSink& Sink()
{
    static LogSink sink = ToConsole;
    return sink;
}

}

LogSink SetLogSink(LogSink sink) { return std::exchange(Sink(), sink ? std::move(sink) : ToConsole); }

void Log(LogLevel level, std::string_view message) { Sink()(level, message); }
void LogWarning(std::string_view message) { Log(LogLevel::Warning, message); }
void LogError(std::string_view message) { Log(LogLevel::Error, message); }

void LogError(std::string_view where, const std::exception_ptr& error)
{
    LogError(std::string(where) + ": " + Describe(error));
}

void LogOnce(LogLevel level, const std::string& message)
{
    static std::set<std::string> told;
    if (told.insert(message).second) Log(level, message);
}

}
