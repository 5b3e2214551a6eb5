#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/core/exception.h"
#include "engine/rx/steps.h"

// Streams: values over time, then at most one end or one error.
//
// A stream is cold: nothing happens before somebody subscribes, and each subscription runs it afresh. Delivery is
// synchronous, in the order of subscription, and may re-enter: inside a callback anybody may subscribe, dispose, raise
// or destroy. What a given function throws ends the chain with that error; what a subscriber throws is logged.
//
//     button->OnClick().FlatMap([this](Unit) { return Buy(); }).Subscribe([this](int n) { Show(n); }).AddTo(this);
//
// Steps that follow each other read better as a flow (flow.h); events that are combined and filtered, as a chain.

namespace engine {

template<class T> class [[nodiscard]] Stream {
public:
    using Value = T;

    Stream() = default;  // ends at once
    explicit Stream(Ptr<Source<T>> source) : _source(std::move(source)) {}
    template<class F> static Stream Make(F connect)  // of a function that gets a `const Ptr<Receiver<T>>&`
    {
        return Stream(Ptr<Source<T>>(New<rx::Made<T, F>>(std::move(connect))));
    }

    Subscription Subscribe(Function<void(const T&)> next = {}, Function<void(const std::exception_ptr&)> error = {},
                           Function<void()> completed = {}) const
    {
        const auto observer = New<rx::Observer<T>>(std::move(next), std::move(error), std::move(completed));
        Connect(observer);
        return Subscription(observer);
    }
    void Connect(const Ptr<Receiver<T>>& down) const
    {
        if (!_source) return down->End();
        const auto source = _source;  // the stream may be a member of what this call destroys
        try {
            source->Connect(down);
        } catch (...) {
            down->End(std::current_exception());
        }
    }

    // ---- Shape ----

    template<class F, class R = rx::ValueOf<std::invoke_result_t<F&, const T&>>> Stream<R> Map(F function) const
    {
        return MapTo<R>([f = std::move(function)](const T& value) mutable { return rx::Call<R>(f, value); });
    }
    Stream<Unit> ToUnit() const
    {
        return MapTo<Unit>([](const T&) { return Unit{}; });
    }
    template<class R> Stream<R> To(R value) const
    {
        return MapTo<R>([value](const T&) { return value; });
    }
    Stream Filter(Function<bool(const T&)> test) const
    {
        return Make(
            [above = *this, test](const Ptr<Receiver<T>>& down) { above.Connect(New<rx::Sieve<T>>(down, test)); });
    }
    Stream IsTrue(Function<bool(const T&)> test) const { return Filter(std::move(test)); }
    Stream IsFalse(Function<bool(const T&)> test) const
    {
        return Filter([test](const T& value) { return !test(value); });
    }
    Stream IsTrue() const
        requires std::same_as<T, bool>
    {
        return Filter([](const bool& value) { return value; });
    }
    Stream IsFalse() const
        requires std::same_as<T, bool>
    {
        return Filter([](const bool& value) { return !value; });
    }

    // For each value a stream; they run side by side.
    template<class F, class R = rx::Element<std::invoke_result_t<F&, const T&>>> Stream<R> FlatMap(F function) const
    {
        return FlatMapTo<R>([f = std::move(function)](const T& v) mutable -> Stream<R> { return AsStream(f(v)); });
    }
    // For each value a stream; a new one ends the one before.
    template<class F, class R = rx::Element<std::invoke_result_t<F&, const T&>>> Stream<R> SwitchMap(F function) const
    {
        return SwitchMapTo<R>([f = std::move(function)](const T& v) mutable -> Stream<R> { return AsStream(f(v)); });
    }
    // For each value a stream; each waits for the one before to complete.
    template<class F, class R = rx::Element<std::invoke_result_t<F&, const T&>>>
    Stream<R> SequentialFlatten(F function) const
    {
        return SequentialFlattenTo<R>(
            [f = std::move(function)](const T& v) mutable -> Stream<R> { return AsStream(f(v)); });
    }
    // The next starts when this one has completed, and only if it yielded something. The function gets the last value.
    template<class F, class R = rx::Element<std::invoke_result_t<F&, const T&>>> Stream<R> Then(F function) const
    {
        return Last().FlatMap(std::move(function));
    }

    template<class R> Stream<R> Scan(R first, Function<R(const R&, const T&)> step) const
    {
        return LiftFresh<R>([first, step] {
            return [state = first, step](auto& self, const T& value) mutable { self.Emit(state = step(state, value)); };
        });
    }
    Stream<std::pair<T, T>> Pairwise() const
    {
        return LiftFresh<std::pair<T, T>>([] {
            return [last = std::optional<T>()](auto& self, const T& value) mutable {
                const auto before = std::exchange(last, value);
                if (before) self.Emit({*before, value});
            };
        });
    }
    Stream<std::vector<T>> ToList() const
    {
        return Stream<std::vector<T>>::Make([above = *this](const Ptr<Receiver<std::vector<T>>>& down) {
            const auto all = std::make_shared<std::vector<T>>();
            above.Connect(New<rx::Step<T, std::vector<T>>>(
                down, [all](auto&, const T& value) { all->push_back(value); },
                [all](auto& self, const std::exception_ptr& error) {
                    if (!error) self.Emit(*all);
                    self.Finish(error);
                }));
        });
    }
    Stream DistinctUntilChanged() const
        requires std::equality_comparable<T>
    {
        return LiftFresh<T>([] {
            return [last = std::optional<T>()](auto& self, const T& value) mutable {
                if (last && *last == value) return;
                last = value;
                self.Emit(value);
            };
        });
    }
    Stream StartWith(T first) const
    {
        return Make([above = *this, first](const Ptr<Receiver<T>>& down) {
            down->Next(first);
            if (down->IsOpen()) above.Connect(down);
        });
    }
    Stream Concat(Stream next) const  // `next` starts when this one has completed
    {
        return Make([above = *this, next](const Ptr<Receiver<T>>& down) {
            const auto joint = New<rx::Joint<T>>(down);
            const auto emit = [j = joint.Get()](const T& value) { j->Emit(value); };
            joint
                ->template Listen<T>(above, emit,
                                     [j = joint.Get(), next, emit] { j->template Listen<T>(next, emit).Detach(); })
                .Detach();
        });
    }
    Stream DefaultIfEmpty(T value) const
    {
        return Make([above = *this, value](const Ptr<Receiver<T>>& down) {
            const auto any = std::make_shared<bool>(false);
            above.Connect(New<rx::Step<T, T>>(
                down,
                [any](auto& self, const T& v) {
                    *any = true;
                    self.Emit(v);
                },
                [any, value](auto& self, const std::exception_ptr& error) {
                    if (!error && !*any) self.Emit(value);
                    self.Finish(error);
                }));
        });
    }

    // ---- Ends ----

    Stream Take(int count) const
    {
        if (count <= 0) return {};
        return LiftFresh<T>([count] {
            return [left = count](auto& self, const T& value) mutable {
                if (--left > 0) return self.Emit(value);
                self.Stop();  // before the value is told, so that nothing it causes comes back here
                self.Emit(value);
                self.Finish();
            };
        });
    }
    Stream First() const { return Take(1); }  // an empty source completes empty
    Stream First(Function<bool(const T&)> test) const { return Filter(std::move(test)).Take(1); }
    Stream Last() const  // one value at completion
    {
        return Make([above = *this](const Ptr<Receiver<T>>& down) {
            const auto last = std::make_shared<std::optional<T>>();
            above.Connect(New<rx::Step<T, T>>(
                down, [last](auto&, const T& value) { *last = value; },
                [last](auto& self, const std::exception_ptr& error) {
                    if (!error && *last) self.Emit(**last);
                    self.Finish(error);
                }));
        });
    }
    Stream Single() const  // exactly one value, or an error
    {
        return Make([above = *this](const Ptr<Receiver<T>>& down) {
            const auto only = std::make_shared<std::optional<T>>();
            above.Connect(New<rx::Step<T, T>>(
                down,
                [only](auto&, const T& value) {
                    if (*only) throw InvalidOperationException("the stream has more than one value");
                    *only = value;
                },
                [only](auto& self, const std::exception_ptr& error) {
                    if (!error && !*only) throw InvalidOperationException("the stream has no value");
                    if (!error) self.Emit(**only);
                    self.Finish(error);
                }));
        });
    }
    Stream Skip(int count) const
    {
        return LiftFresh<T>([count] {
            return [left = count](auto& self, const T& value) mutable {
                if (left > 0) {
                    --left;
                } else {
                    self.Emit(value);
                }
            };
        });
    }
    Stream TakeWhile(Function<bool(const T&)> test) const
    {
        return Lift<T>([test](auto& self, const T& value) {
            if (test(value)) {
                self.Emit(value);
            } else {
                self.Finish();
            }
        });
    }
    Stream TakeWhileInclusive(Function<bool(const T&)> test) const  // the value that ends it still comes
    {
        return Lift<T>([test](auto& self, const T& value) {
            const bool more = test(value);
            self.Emit(value);
            if (!more) self.Finish();
        });
    }
    template<class U> Stream TakeUntil(Stream<U> end) const
    {
        return Make([above = *this, end](const Ptr<Receiver<T>>& down) {
            const auto joint = New<rx::Joint<T>>(down);
            auto* j = joint.Get();
            joint->template Listen<U>(end, [j](const U&) { j->Finish(); }, [] {}).Detach();
            if (!joint->IsOpen()) return;
            joint->template Listen<T>(above, [j](const T& value) { j->Emit(value); }, [j] { j->Finish(); }).Detach();
        });
    }

    // ---- Errors ----

    // An error of type E goes on as the stream that the function yields; others pass.
    template<class E = std::exception, class F> Stream Catch(F function) const
    {
        return CatchAll([f = std::move(function)](const std::exception_ptr& error) mutable -> std::optional<Stream> {
            const auto* known = As<E>(error);
            if (!known) return std::nullopt;
            if constexpr (std::is_invocable_v<F&, const E&>) {
                return AsStream(f(*known));
            } else {
                return AsStream(f());
            }
        });
    }
    Stream CatchAll(Function<std::optional<Stream>(const std::exception_ptr&)> function) const
    {
        return Make([above = *this, function](const Ptr<Receiver<T>>& down) {
            // The chain above is done when it fails; the substitute takes its place before the one below.
            const auto joint = New<rx::Joint<T>>(down);
            auto* j = joint.Get();
            const auto emit = [j](const T& value) { j->Emit(value); };
            const auto guard = New<rx::Step<T, T>>(
                New<rx::Inlet<T>>(Ptr<rx::JointBase>(joint), emit, nullptr),
                [](auto& self, const T& v) { self.Emit(v); },
                [j, emit, function](auto& self, const std::exception_ptr& error) {
                    const auto next = error ? function(error) : std::nullopt;
                    if (next) j->template Listen<T>(*next, emit).Detach();
                    self.Finish(next ? std::exception_ptr{} : error);
                });
            above.Connect(guard);
        });
    }
    // Runs the stream again after an error, `times` runs in all; the last error passes. `pause` gives the wait before
    // the next run, or nothing to give up at once.
    Stream Retry(int times, Function<std::optional<Stream<Unit>>(const std::exception_ptr&)> pause = {}) const
    {
        return CatchAll([above = *this, times, pause](const std::exception_ptr& error) -> std::optional<Stream> {
            if (times <= 1) return std::nullopt;
            const auto next = above.Retry(times - 1, pause);
            if (!pause) return next;
            const auto wait = pause(error);
            if (!wait) return std::nullopt;
            return wait->Last().FlatMap([next](Unit) { return next; });
        });
    }
    template<class E = Exception, class F>
    Stream Rethrow(F convert) const  // an error of type E becomes the exception that the function yields
    {
        return CatchAll([f = std::move(convert)](const std::exception_ptr& error) mutable -> std::optional<Stream> {
            if (const auto* known = As<E>(error)) throw f(*known);
            return std::nullopt;
        });
    }

    // ---- Sides ----

    Stream Do(Function<void(const T&)> action) const
    {
        return Lift<T>([action](auto& self, const T& value) {
            action(value);
            self.Emit(value);
        });
    }
    Stream DoOnError(Function<void(const std::exception_ptr&)> action) const
    {
        return AtEnd([action](const std::exception_ptr& error) {
            if (error) action(error);
        });
    }
    // However it ends, early too, and exactly once; after the subscriber was told.
    Stream Finally(Function<void()> action) const
    {
        return Make([above = *this, action](const Ptr<Receiver<T>>& down) {
            struct Last final : Pipe<T, T> {
                Last(Ptr<Receiver<T>> down, Function<void()> run) : Pipe<T, T>(std::move(down)), run(std::move(run)) {}
                ~Last() override { Run(); }
                void OnNext(const T& value) override { this->Emit(value); }
                void OnEnd(const std::exception_ptr& error) override
                {
                    Pipe<T, T>::OnEnd(error);
                    Run();
                }
                void OnStop() override { Run(); }
                void Run() { rx::RunLast(std::exchange(run, {})); }
                Function<void()> run;
            };
            above.Connect(New<Last>(down, action));
        });
    }

    // ---- Time (engine/rx/time.h has the makers) ----

    Stream Delay(double seconds) const;  // each value that much later; an error at once
    Stream DelayFrames(int frames) const;
    Stream ThrottleFirst(double seconds) const;  // lets one pass, then none for so long
    Stream ThrottleFirstFrame(int frames = 0) const;
    Stream Timeout(double seconds) const;  // a TimeoutException if the first value takes longer

    // ---- What the members above are made of ----

    template<class R> Stream<R> MapTo(Function<R(const T&)> function) const
    {
        return Stream<R>::Make([above = *this, function](const Ptr<Receiver<R>>& down) {
            above.Connect(New<rx::Converter<T, R>>(down, function));
        });
    }

    // A step without a state of its own.
    template<class R, class F> Stream<R> Lift(F step) const
    {
        return Stream<R>::Make([above = *this, step = typename rx::Step<T, R>::OnValue(std::move(step))](
                                   const Ptr<Receiver<R>>& down) { above.Connect(New<rx::Step<T, R>>(down, step)); });
    }
    // A step whose state is made anew for each subscription.
    template<class R, class F> Stream<R> LiftFresh(F make) const
    {
        return Stream<R>::Make([above = *this, make = std::move(make)](const Ptr<Receiver<R>>& down) {
            above.Connect(New<rx::Step<T, R>>(down, make()));
        });
    }
    template<class R> Stream<R> FlatMapTo(Function<Stream<R>(const T&)> function) const
    {
        return Stream<R>::Make([above = *this, function](const Ptr<Receiver<R>>& down) {
            const auto joint = New<rx::Joint<R>>(down);
            joint
                ->template Listen<T>(
                    above,
                    [j = joint.Get(), function](const T& value) {
                        j->template Listen<R>(function(value), [j](const R& r) { j->Emit(r); }).Detach();
                    })
                .Detach();
        });
    }
    template<class R> Stream<R> SwitchMapTo(Function<Stream<R>(const T&)> function) const
    {
        return Stream<R>::Make([above = *this, function](const Ptr<Receiver<R>>& down) {
            const auto joint = New<rx::Joint<R>>(down);
            const auto running = std::make_shared<Subscription>();
            joint
                ->template Listen<T>(above,
                                     [j = joint.Get(), function, running](const T& value) {
                                         running->Dispose();
                                         const auto next = function(value);
                                         if (!j->IsOpen()) return;
                                         // Known before it speaks: what it says may bring the next value.
                                         const auto inlet = New<rx::Inlet<R>>(
                                             Ptr<rx::JointBase>(j), [j](const R& r) { j->Emit(r); }, nullptr);
                                         std::exchange(*running, Subscription(inlet)).Dispose();
                                         next.Connect(inlet);
                                     })
                .Detach();
        });
    }
    template<class R> Stream<R> SequentialFlattenTo(Function<Stream<R>(const T&)> function) const;  // sequential.h

private:
    Stream AtEnd(Function<void(const std::exception_ptr&)> action) const
    {
        return Make([above = *this, action](const Ptr<Receiver<T>>& down) {
            above.Connect(New<rx::Step<T, T>>(
                down, [](auto& self, const T& value) { self.Emit(value); },
                [action](auto& self, const std::exception_ptr& error) {
                    action(error);
                    self.Finish(error);
                }));
        });
    }

    Ptr<Source<T>> _source;
};

template<class T> Stream<T> AsStream(const Stream<T>& stream) { return stream; }

// ---- Makers ----

template<class T> Stream<T> Return(T value)
{
    return Stream<T>::Make([value = std::move(value)](const Ptr<Receiver<T>>& down) {
        down->Next(value);
        down->End();
    });
}
Stream<Unit> ReturnUnit();  // one shared unit
template<class T> Stream<T> Empty() { return {}; }
template<class T> Stream<T> Never()
{
    return Stream<T>::Make([](const Ptr<Receiver<T>>&) {});
}
template<class T> Stream<T> Throw(std::exception_ptr error)
{
    return Stream<T>::Make([error](const Ptr<Receiver<T>>& down) { down->End(error); });
}
template<class T, class E>
    requires std::derived_from<E, std::exception>
Stream<T> Throw(E error)
{
    return Throw<T>(std::make_exception_ptr(std::move(error)));
}
template<class T> Stream<T> FromList(std::vector<T> values)
{
    return Stream<T>::Make([values = std::move(values)](const Ptr<Receiver<T>>& down) {
        for (const auto& value : values) {
            if (!down->IsOpen()) return;
            down->Next(value);
        }
        down->End();
    });
}

// Calls the function for each subscription and runs the stream that it yields. Components have a Defer of their own,
// which ends with them: inside a component `Defer([this] { ... })` means that one.
template<class F, class T = rx::Element<std::invoke_result_t<F&>>> Stream<T> Defer(F make)
{
    return Stream<T>::Make([make = Function<Stream<T>()>([f = std::move(make)]() mutable -> Stream<T> {
                                return AsStream(f());
                            })](const Ptr<Receiver<T>>& down) { make().Connect(down); });
}

// Calls the function for each subscription and yields what it returns.
template<class F, class T = rx::ValueOf<std::invoke_result_t<F&>>> Stream<T> Start(F function)
{
    return Stream<T>::Make([f = Function<T()>([f = std::move(function)]() mutable { return rx::Call<T>(f); })](
                               const Ptr<Receiver<T>>& down) {
        down->Next(f());
        down->End();
    });
}

// The resource lives exactly as long as the subscription, and goes after the subscriber was told of the end.
template<class F, class G, class T = rx::Element<std::invoke_result_t<G&, std::invoke_result_t<F&>>>>
Stream<T> Using(F makeResource, G makeStream)
{
    return Defer([makeResource, makeStream]() mutable {
        auto resource = makeResource();
        return Defer([makeStream, resource]() mutable { return makeStream(resource); }).Finally([resource]() mutable {
            resource.Dispose();
        });
    });
}

}
