/*
 * Holds the one logger that the game's messages end up in, and the minimum level that is checked
 * before it. Until SetLogger is called, an empty logger takes everything and drops it. Messages
 * reach Write with their text still a function, which the logger runs only if it wants the text.
 * FillInOrder then numbers the holes and has them filled.
 */
#include "framework/core/logging.h"

#include "framework/core/exceptions.h"

namespace Brindle {

namespace {

class EmptyLogger : public Logger {
public:
    void Log(LogLevel, const EventId&, const std::exception_ptr&, const Formatter&) override {}
    bool IsEnabled(LogLevel) const override { return false; }
    std::shared_ptr<void> BeginScope(std::string_view) override { return nullptr; }
};

// Made at the first call, so code that logs during static initialisation finds a logger too.
std::unique_ptr<Logger>& Current()
{
    static std::unique_ptr<Logger> logger = EmptyLoggerProvider("");
    return logger;
}

LogLevel minimumLevel = LogLevel::Information;

}

std::unique_ptr<Logger> EmptyLoggerProvider(std::string_view) { return std::make_unique<EmptyLogger>(); }

namespace Logging {

void SetLoggerProvider(LoggerProvider provider, std::string_view category) { SetLogger(provider(category)); }

void SetLogger(std::unique_ptr<Logger> logger)
{
    // Refusing null here lets the other functions use Current() without a check.
    if (!logger) throw ArgumentNullException("A log without a logger can't write.");
    Current() = std::move(logger);
}

void SetMinimumLevel(LogLevel level) { minimumLevel = level; }
bool IsEnabled(LogLevel level) { return Current()->IsEnabled(level); }
std::shared_ptr<void> BeginScope(std::string_view state) { return Current()->BeginScope(state); }

void LogException(const std::exception_ptr& error) { LogException("", error); }

void LogException(std::string_view message, const std::exception_ptr& error)
{
    // LogCritical checks the level as well, but by then its arguments, the type names and the
    // whole text, would have been built.
    if (!Passes(LogLevel::Critical)) return;
    LogCritical(error, Format("{0}{1}例外 (Exception={2}, Root Exception={3}, Message={4})", message,
                              message.empty() ? "" : "\n", GetTypeName(error),
                              GetTypeName(GetRootCauseException(error)), GetRootCauseMessage(error)));
}

bool Passes(LogLevel level) { return level >= minimumLevel; }

void Write(LogLevel level, const EventId& id, const std::exception_ptr& error, const Logger::Formatter& text)
{
    Current()->Log(level, id, error, text);
}

// Turns "{name} has {count:N0}" into "{0} has {1:N0}".
std::string FillInOrder(std::string_view message, const FormatArgument* arguments, std::size_t count)
{
    if (count == 0) return std::string(message);
    std::string format;
    std::size_t holes = 0;
    for (std::size_t at = 0; at < message.size(); ++at) {
        format += message[at];
        if (message[at] != '{') continue;
        // A doubled brace is copied whole and skipped, so it opens no hole.
        if (message.substr(at + 1).starts_with('{')) {
            format += message[++at];
        } else {
            format += std::to_string(holes++);
            // Stops one short of the delimiter, which the loop copies next: "{count:N0}" becomes
            // "{0:N0}". For a hole that is never closed, min turns npos into the size, and the
            // loop ends.
            at = std::min(message.find_first_of(",:}", at), message.size()) - 1;
        }
    }
    return FormatList(format, arguments, count);
}

}

}
