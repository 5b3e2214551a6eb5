#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "framework/names.h"

// The log that the whole game writes to:
//
//     Logging::LogInformation("{0} items", count);
//     Logging::LogWarning(EventId(1000), error, "{name} is missing", name);
//
// A message may follow an event id, an error or both. Holes are filled in order, whatever stands in them; without
// arguments the message is written as it is. What the minimum level drops is never formatted.

namespace Brindle {

struct EventId {
    int Id = 0;
    std::string Name;

    EventId() = default;
    explicit EventId(int id, std::string name = "") : Id(id), Name(std::move(name)) {}
};

class Logger {
public:
    using Formatter = std::function<std::string()>;

    virtual ~Logger() = default;
    virtual void Log(LogLevel level, const EventId& id, const std::exception_ptr& error, const Formatter& text) = 0;
    virtual bool IsEnabled(LogLevel level) const = 0;
    virtual std::shared_ptr<void> BeginScope(std::string_view state) = 0;  // lasts as long as the result; may be none
};

using LoggerProvider = std::unique_ptr<Logger> (*)(std::string_view category);

std::unique_ptr<Logger> EmptyLoggerProvider(std::string_view category);  // drops everything

namespace Logging {

void SetLoggerProvider(LoggerProvider provider, std::string_view category);
void SetLogger(std::unique_ptr<Logger> logger);
void SetMinimumLevel(LogLevel level);
bool IsEnabled(LogLevel level);  // by the logger alone
std::shared_ptr<void> BeginScope(std::string_view state);

// Asks the logger alone, not the minimum level.
template<class S>
void Log(LogLevel level, const EventId& id, const S& state, const std::exception_ptr& error,
         std::string (*formatter)(const S&, const std::exception_ptr&));

void LogException(const std::exception_ptr& error);
void LogException(std::string_view message, const std::exception_ptr& error);

// ---- How the forms of a message come together ----

bool Passes(LogLevel level);
void Write(LogLevel level, const EventId& id, const std::exception_ptr& error, const Logger::Formatter& text);
std::string FillInOrder(std::string_view message, const FormatArgument* arguments, std::size_t count);

template<class... A>
void WriteMessage(LogLevel level, const EventId& id, const std::exception_ptr& error, std::string_view message,
                  const A&... arguments)
{
    if (!Passes(level)) return;
    const FormatArgument list[] = {arguments..., 0};
    Write(level, id, error, [&] { return FillInOrder(message, list, sizeof...(A)); });
}

template<class... A> void Log(LogLevel level, std::string_view message, const A&... arguments)
{
    WriteMessage(level, {}, {}, message, arguments...);
}
template<class... A> void Log(LogLevel level, const EventId& id, std::string_view message, const A&... arguments)
{
    WriteMessage(level, id, {}, message, arguments...);
}
template<class... A>
void Log(LogLevel level, const std::exception_ptr& error, std::string_view message, const A&... arguments)
{
    WriteMessage(level, {}, error, message, arguments...);
}
template<class... A>
void Log(LogLevel level, const EventId& id, const std::exception_ptr& error, std::string_view message,
         const A&... arguments)
{
    WriteMessage(level, id, error, message, arguments...);
}

template<class S>
void Log(LogLevel level, const EventId& id, const S& state, const std::exception_ptr& error,
         std::string (*formatter)(const S&, const std::exception_ptr&))
{
    Write(level, id, error, [&] { return formatter(state, error); });
}

// Called by their full names below: the platform has a Log of its own that knows the levels too.
template<class First, class... A>
    requires(!std::is_same_v<First, LogLevel>)
void Log(const First& first, const A&... rest)
{
    Logging::Log(LogLevel::Debug, first, rest...);
}
template<class... A> void LogTrace(const A&... message) { Logging::Log(LogLevel::Trace, message...); }
template<class... A> void LogDebug(const A&... message) { Logging::Log(LogLevel::Debug, message...); }
template<class... A> void LogInformation(const A&... message) { Logging::Log(LogLevel::Information, message...); }
template<class... A> void LogWarning(const A&... message) { Logging::Log(LogLevel::Warning, message...); }
template<class... A> void LogError(const A&... message) { Logging::Log(LogLevel::Error, message...); }
template<class... A> void LogCritical(const A&... message) { Logging::Log(LogLevel::Critical, message...); }

}

}
