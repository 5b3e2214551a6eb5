#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/date_time.h"
#include "framework/core/logging.h"

namespace Brindle {

// Measures until it is disposed or goes out of scope, and then logs how long that took.
class TimeIt {
public:
    TimeIt(std::string name, LoggerProvider provider, LogLevel level);
    ~TimeIt() { Dispose(); }
    TimeIt(const TimeIt&) = delete;
    TimeIt& operator=(const TimeIt&) = delete;

    TimeSpan Elapsed() const { return _elapsed.value_or(Uptime() - _start); }
    void Dispose();

private:
    std::string _name;
    std::unique_ptr<Logger> _logger;
    LogLevel _level;
    TimeSpan _start = Uptime();
    std::optional<TimeSpan> _elapsed;
};

namespace Host::HostTimeIt {

TimeIt Create(const std::string& name);  // writes to the console

}

}
