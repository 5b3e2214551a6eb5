#pragma once

#include "framework/clock/chrono.h"

namespace Brindle {

// The account service's time, once somebody is logged in. A question that fails is asked again after a growing pause.
class BackendDateTime : public IAsyncDateTime {
public:
    struct Service {
        Function<Stream<Unit>()> OnLogin;
        Function<Stream<DateTime>()> GetTime;
    };

    explicit BackendDateTime(Service service) : _service(std::move(service)) {}
    Stream<DateTime> UtcNow() override;

private:
    Service _service;
};

// The clock of all the game's rules.
namespace BackendChrono {

void Start(BackendDateTime::Service service);  // sets it now and every hour

void Reset(DateTime answer);
DateTime UtcNow();  // the year 1 before the first answer
inline DateTime Now() { return UtcNow().ToLocalTime(); }

TimeSpan RTT();  // how long the service takes to answer, smoothed

}

}
