#pragma once

#include "engine/rx/subject.h"
#include "engine/rx/time.h"
#include "framework/names.h"

// What the game chains after nearly every step. IsTrue, IsFalse, Rethrow and SequentialFlatten are Stream's own.
namespace Brindle::Host::Rx::Observable {

using engine::Using;

// The function's result on each frame, from the next tick on.
template<class F> auto EveryUpdate(F func) { return Poll(std::move(func)); }
// The same without repetitions; the first result always comes.
template<class F> auto ObserveEveryValueChanged(F func) { return Poll(std::move(func)).DistinctUntilChanged(); }

// A unit on the first tick if it holds there, then each time that it turns so. Who waits once takes the first.
Stream<Unit> WaitForTrue(Function<bool()> predicate);
Stream<Unit> WaitForFalse(Function<bool()> predicate);

template<class T> bool RefersToSomething(const T& value)
{
    if constexpr (requires { value.IsSet(); }) {
        return value.IsSet();  // also if that has been destroyed since
    } else {
        return static_cast<bool>(value);
    }
}
template<class T> Stream<T> IsNotNull(const Stream<T>& source) { return source.IsTrue(&RefersToSomething<T>); }
template<class T> Stream<T> IsNull(const Stream<T>& source) { return source.IsFalse(&RefersToSomething<T>); }

// Asks the condition at subscription and runs one of the two. It ends with its subscription; what has to outlive its
// screen is run by an object that lives as long as the process.
template<class A, class B, class T = rx::Element<std::invoke_result_t<A&>>>
Stream<T> If(Function<bool()> condition, A thenSource, B elseSource)
{
    return Defer(
        [=]() mutable -> Stream<T> { return condition() ? Stream<T>(thenSource()) : Stream<T>(elseSource()); });
}
// The same for each value of a source, side by side.
template<class S, class A, class B, class T = rx::Element<std::invoke_result_t<A&, const S&>>>
Stream<T> If(const Stream<S>& source, std::type_identity_t<Function<bool(const S&)>> condition, A thenSource,
             B elseSource)
{
    return source.FlatMap([=](const S& value) mutable -> Stream<T> {
        return condition(value) ? Stream<T>(thenSource(value)) : Stream<T>(elseSource(value));
    });
}

// Starts callback-style work on the next pass of the main thread, unless the subscription has ended by then. The
// function gets the one to tell.
template<class T> Stream<T> OnMainThread(Function<void(const Ptr<Receiver<T>>&)> function)
{
    return NextFrame().FlatMap([function](Unit) { return Stream<T>::Make(function); });
}

}
