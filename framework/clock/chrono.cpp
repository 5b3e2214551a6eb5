#include "framework/clock/chrono.h"

#include "engine/app/engine.h"
#include "engine/rx/combine.h"
#include "framework/core/logging.h"
#include "framework/rx/alarm.h"

namespace Brindle {

namespace {

constexpr double muchTime = 30;  // seconds

// How far the device's clock is ahead of the engine's, which moves on by what a frame may take at most.
double Lead() { return static_cast<double>(DateTime::UtcNow().Ticks()) / TimeSpan::TicksPerSecond - Time().real; }

// A device that slept tells nobody: its clock has only moved on.
Stream<Unit> MissedTime()
{
    return Defer([] {
        return EveryFrame().Filter([known = Lead()](Unit) mutable {
            const double lead = Lead();
            const bool isMuch = lead - known > muchTime;
            if (isMuch || lead < known) known = lead;
            return isMuch;
        });
    });
}

}

void Chrono::Follow(std::shared_ptr<IAsyncDateTime> dateTime, float interval)
{
    // The engine's clock stands still while the game is in the background.
    const auto isBack = Engine::Current().pauseChanged.IsFalse().ToUnit();
    Merge(Alarm::Snooze(0, interval).ToUnit(), isBack, MissedTime())
        .SwitchMap([dateTime](Unit) {  // a question that is still open gives way to the new one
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
