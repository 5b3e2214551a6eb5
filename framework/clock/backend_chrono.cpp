#include "framework/clock/backend_chrono.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/rx/combine.h"
#include "engine/rx/flow.h"
#include "engine/rx/sequential.h"
#include "framework/core/logging.h"
#include "framework/core/time_it.h"
#include "framework/rx/alarm.h"

namespace Brindle {

namespace {

constexpr float interval = 3600;  // seconds
constexpr double longestPause = 60;

Flow<DateTime> AskUntilAnswered(Function<Stream<DateTime>()> getTime)
{
    for (double pause = 1;; pause = std::min(pause * 2, longestPause)) {
        try {
            co_return co_await getTime();
        } catch (const std::exception&) {
            Logging::LogException(std::current_exception());
        }
        co_await Timer(pause, Clock::Real);
    }
}

struct State {
    Chrono now;
    TimeSpan rtt;
    bool isMeasuring = false;
    Life life;
};

// One try, and one at a time: another comes soon enough, and a service that doesn't answer gets no crowd of questions.
Stream<DateTime> UpdateRTT(const Function<Stream<DateTime>()>& getTime)
{
    auto& state = Own<State>();
    if (std::exchange(state.isMeasuring, true)) return Empty<DateTime>();
    return Using([] { return HostTimeIt::Create("Backend Server RTT"); },
                 [getTime](const TimeIt& watch) {
                     return getTime().Do([watch](const DateTime&) {
                         auto& rtt = Own<State>().rtt;
                         rtt = TimeSpan((rtt + watch.Elapsed()).Ticks() / 2);
                     });
                 })
        .Catch([] { return Empty<DateTime>(); })
        .Finally([&state] { state.isMeasuring = false; });
}

}

Stream<DateTime> BackendDateTime::UtcNow()
{
    return _service.OnLogin().First().FlatMap([getTime = _service.GetTime](Unit) { return AskUntilAnswered(getTime); });
}

void BackendChrono::Start(BackendDateTime::Service service)
{
    auto& state = Own<State>();
    state.now.Follow(std::make_shared<BackendDateTime>(service), interval);

    // A few measurements soon after the login, and then one each minute.
    const auto update = [getTime = service.GetTime](std::int64_t) { return UpdateRTT(getTime); };
    const auto soon = [](float seconds) { return Alarm::Timer(seconds); };
    service.OnLogin()
        .First()
        .FlatMap([=](Unit) {
            return Merge(FromList<float>({0, 1, 2, 3, 4}).SequentialFlatten(soon), Alarm::Snooze(60)).FlatMap(update);
        })
        .Subscribe()
        .AddTo(state.life);
}

void BackendChrono::Reset(DateTime answer) { Own<State>().now.Reset(answer); }
DateTime BackendChrono::UtcNow() { return Own<State>().now.UtcNow(); }
TimeSpan BackendChrono::RTT() { return Own<State>().rtt; }

}
