#include "framework/clock/chrono.h"

#include "engine/app/engine.h"
#include "engine/rx/combine.h"
#include "framework/core/logging.h"
#include "framework/rx/alarm.h"

namespace Brindle {

void Chrono::Follow(std::shared_ptr<IAsyncDateTime> dateTime, float interval)
{
    // The engine's clock stands still while the game is in the background.
    const auto isBack = Engine::Current().pauseChanged.IsFalse().ToUnit();
    Merge(Alarm::Snooze(0, interval).ToUnit(), isBack)
        .FlatMap([dateTime](Unit) {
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
