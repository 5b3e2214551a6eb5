/*
 * Brings log messages to the platform's console as long as one shared switch is on. The logger
 * wraps each message in a coloured heading and passes it to HostDebugConsole::Log, which reduces
 * the level to one of three kinds. Both ask the same switch, so a message that is off isn't even
 * formatted.
 */
#include "framework/core/debug_console.h"

#include "engine/core/fields.h"

namespace Brindle::Host {

namespace {

bool enabled = true;

std::string_view ColorOf(LogLevel level)
{
    // Indexed by the level's number without a check: the order must follow LogLevel, and a new
    // level needs its entry.
    static constexpr std::string_view colors[] = {"white", "silver", "lime", "silver", "red", "magenta", "white"};
    return colors[static_cast<int>(level)];
}

// The console knows three kinds of message.
LogLevel KindOf(LogLevel level)
{
    if (level >= LogLevel::Error) return LogLevel::Error;
    return level == LogLevel::Warning ? LogLevel::Warning : LogLevel::Information;
}

class HostDebugConsoleLogger : public Logger {
public:
    void Log(LogLevel level, const EventId& id, const std::exception_ptr&, const Formatter& text) override
    {
        if (!IsEnabled(level)) return;
        HostDebugConsole::Log(
            level, Format("<color={0}>[{1,2}: {2,-12}]</color>\n{3}\n\n", ColorOf(level), id.Id, Name(level), text()));
    }
    bool IsEnabled(LogLevel) const override { return HostDebugConsole::Enabled(); }
    std::shared_ptr<void> BeginScope(std::string_view) override { return nullptr; }
};

}

namespace HostDebugConsole {

bool Enabled() { return enabled; }

void SetEnabled(bool value)
{
    // Speaks before the switch moves, so turning the log off is still reported, while turning it
    // on from off is not.
    if (enabled) LogInformation(Format("Log Enable={0}", value));
    enabled = value;
}

void Log(LogLevel level, std::string_view message)
{
    // None is dropped here, before KindOf would have to find a kind for it.
    if (enabled && level != LogLevel::None) engine::Log(KindOf(level), message);
}

void LogInformation(std::string_view message) { HostDebugConsole::Log(LogLevel::Information, message); }

}

std::unique_ptr<Logger> HostDebugConsoleLoggerProvider(std::string_view)
{
    return std::make_unique<HostDebugConsoleLogger>();
}

}
