#include "framework/core/time_it.h"

#include "framework/core/debug_console.h"

namespace Brindle {

TimeIt::TimeIt(std::string name, LoggerProvider provider, LogLevel level)
    : _name(std::move(name)), _logger(provider(_name)), _level(level)
{
}

void TimeIt::Dispose()
{
    if (_elapsed) return;
    _elapsed = Elapsed();
    const auto scope = _logger->BeginScope("TimeIt");
    _logger->Log(_level, {}, {}, [this] { return Format("TimeIt [{0}]: {1}", _name, *_elapsed); });
}

TimeIt Host::HostTimeIt::Create(const std::string& name)
{
    return TimeIt(name, HostDebugConsoleLoggerProvider, LogLevel::Information);
}

}
