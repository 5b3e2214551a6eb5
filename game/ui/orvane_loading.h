#pragma once

#include "engine/rx/flow.h"
#include "framework/names.h"

namespace Orvane {

// The waiting overlay that covers the screen while something runs. All waits share one, and it goes with the last.
//
//     const Scoped overlay{co_await OrvaneLoading::Clone()};                       // in a flow
//     OrvaneLoading::OrvaneWaitForCompleted([this] { return Load(); }).Subscribe()  // around a stream
namespace OrvaneLoading {

Stream<Subscription> Clone();  // shows it at the call; disposing the value lets go of it
Subscription Show();
bool IsNowLoading();

// For the overlay that is up; the next one begins as its template says.
void SetContentString(const std::string& text);
void SetActiveBackground(bool isActive);
void SetCanvasSortOrder(int order);  // called by nobody yet

// Shows the overlay at the call, runs the process at subscription, and lets go when it has ended, however it ends.
template<class F, class T = rx::Element<std::invoke_result_t<F&>>> Stream<T> OrvaneWaitForCompleted(F asyncProcess)
{
    // Whoever drops the stream without ever subscribing lets go as well.
    const auto held = std::make_shared<Scoped>(Show());
    return Defer([held, asyncProcess = std::move(asyncProcess)]() mutable {
        return AsStream(asyncProcess()).Finally([held] { *held = {}; });
    });
}

// The same for each value of a source: nothing is shown while the source itself is at work.
template<class S, class F, class T = rx::Element<std::invoke_result_t<F&, const S&>>>
Stream<T> OrvaneWaitForCompleted(const Stream<S>& source, F asyncProcess)
{
    return source.FlatMap([asyncProcess](const S& value) {
        return OrvaneWaitForCompleted([asyncProcess, value]() mutable { return asyncProcess(value); });
    });
}

}

}
