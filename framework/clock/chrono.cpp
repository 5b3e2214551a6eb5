#include "framework/clock/chrono.h"

#include "framework/core/logging.h"
#include "framework/rx/alarm.h"

namespace Brindle {

void Chrono::Follow(std::shared_ptr<IAsyncDateTime> dateTime, float interval)
{
    Alarm::Snooze(0, interval)
        .FlatMap([dateTime](std::int64_t) {
            return dateTime->UtcNow()
                .DoOnError([](const std::exception_ptr& error) { Logging::LogException(error); })
                .Catch([] { return Empty<DateTime>(); });
        })
        .Subscribe([this](const DateTime& now) { Reset(now); })
        .AddTo(life);
}

void Chrono::Reset(DateTime now)
{
    _offset = now.ToUniversalTime();
    _since = Time().real;
}

DateTime Chrono::UtcNow() const { return _since ? _offset.AddSeconds(Time().real - *_since) : _offset; }

}
