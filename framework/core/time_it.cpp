#include "framework/core/time_it.h"

#include <optional>

#include "framework/core/debug_console.h"

namespace Brindle {

struct TimeIt::Watch {
    std::string name;
    std::unique_ptr<Logger> logger;
    LogLevel level;
    TimeSpan start = Uptime();
    std::optional<TimeSpan> elapsed{};

    ~Watch() { Stop(); }

    void Stop()
    {
        if (elapsed) return;
        elapsed = Uptime() - start;
        const auto scope = logger->BeginScope("TimeIt");
        logger->Log(level, {}, {}, [this] { return Format("TimeIt [{0}]: {1}", name, *elapsed); });
    }
};

TimeIt::TimeIt(std::string name, LoggerProvider provider, LogLevel logLevel)
    : _watch(new Watch{name, provider(name), logLevel})
{
}

TimeSpan TimeIt::Elapsed() const { return _watch->elapsed.value_or(Uptime() - _watch->start); }
void TimeIt::Dispose() { _watch->Stop(); }

TimeIt Host::HostTimeIt::Create(const std::string& name)
{
    return TimeIt(name, HostDebugConsoleLoggerProvider, LogLevel::Information);
}

}
