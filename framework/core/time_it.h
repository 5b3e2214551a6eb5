#pragma once

#include <memory>
#include <string>

#include "engine/core/date_time.h"
#include "framework/core/logging.h"

namespace Brindle {

// Measures from now on until it is disposed, or until the last copy is gone, and then logs how long that took.
class TimeIt {
public:
    TimeIt(std::string name, LoggerProvider provider, LogLevel logLevel);

    TimeSpan Elapsed() const;
    void Dispose();

private:
    struct Watch;
    std::shared_ptr<Watch> _watch;
};

namespace Host::HostTimeIt {

TimeIt Create(const std::string& name);  // writes to the console

}

}
