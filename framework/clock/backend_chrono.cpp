#include "framework/clock/backend_chrono.h"

#include "engine/app/engine.h"

namespace Brindle::BackendChrono {

namespace {

struct Answer {
    DateTime time = DateTime::SpecifyKind(DateTime::MinValue, DateTimeKind::Utc);
    double at = 0;
    bool known = false;
};

}

void Reset(DateTime answer) { Own<Answer>() = {answer.ToUniversalTime(), Time().real, true}; }

DateTime UtcNow()
{
    const auto& last = Own<Answer>();
    return last.known ? last.time.AddSeconds(Time().real - last.at) : last.time;
}

}
