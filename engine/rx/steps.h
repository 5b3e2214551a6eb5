#pragma once

#include <algorithm>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/function.h"
#include "engine/rx/link.h"
#include "engine/rx/subscription.h"

// What streams are made of: the one who listens, steps with one stream above them, and joints where several run into
// one. Who writes an operator needs them; who uses streams doesn't.

namespace engine {

struct Unit {
    bool operator==(const Unit&) const = default;
};

template<class T> class Stream;

template<class T> class Source : public Counted {
public:
    virtual void Connect(const Ptr<Receiver<T>>& down) = 0;
};

namespace rx {

template<class S> struct ElementOf;
template<class T> struct ElementOf<Stream<T>> {
    using Type = T;
};
// What a function yields, whether it says Stream<T> or something that becomes one.
template<class S> using Element = typename ElementOf<decltype(AsStream(std::declval<S>()))>::Type;

template<class R> using ValueOf = std::conditional_t<std::is_void_v<R>, Unit, std::remove_cvref_t<R>>;

// Calls a function that may yield nothing.
template<class R, class F, class... A> R Call(F& function, A&&... arguments)
{
    if constexpr (std::is_void_v<std::invoke_result_t<F&, A...>>) {
        function(std::forward<A>(arguments)...);
        return R{};
    } else {
        return function(std::forward<A>(arguments)...);
    }
}

void ReportUnhandled(const std::exception_ptr& error);   // an error that no subscriber wanted to know
void ReportSubscriber(const std::exception_ptr& error);  // a subscriber's own mistake
// Runs what stands at an end, if there is anything. It may be called by a destructor, or with others waiting for their
// own end: what it throws is logged.
void RunLast(const Function<void()>& function);
// Tells a subscriber of the end.
void TellEnd(const Function<void(const std::exception_ptr&)>& error, const Function<void()>& completed,
             const std::exception_ptr& end);

template<class T> class Observer final : public Receiver<T> {
public:
    Observer(Function<void(const T&)> next, Function<void(const std::exception_ptr&)> error, Function<void()> completed)
        : _next(std::move(next)), _error(std::move(error)), _completed(std::move(completed))
    {
    }

private:
    void OnNext(const T& value) override
    {
        if (!_next) return;
        ++_running;
        try {
            _next(value);
        } catch (...) {
            ReportSubscriber(std::current_exception());
        }
        AfterCall();
    }
    void OnEnd(const std::exception_ptr& error) override
    {
        ++_running;
        TellEnd(_error, _completed, error);
        AfterCall();
    }
    void OnStop() override { Clear(); }

    void AfterCall()
    {
        --_running;
        if (!this->IsOpen()) Clear();
    }

    // What the functions hold goes with the subscription, not with the last handle on it; but never from under a call.
    void Clear()
    {
        if (_running) return;
        const auto next = std::exchange(_next, {});
        const auto error = std::exchange(_error, {});
        const auto completed = std::exchange(_completed, {});
    }

    Function<void(const T&)> _next;
    Function<void(const std::exception_ptr&)> _error;
    Function<void()> _completed;
    int _running = 0;
};

// A link whose behaviour is a function of its own, which gets the link for its Emit, Finish and Stop.
template<class T, class R> class Step final : public Pipe<T, R> {
public:
    using OnValue = Function<void(Step&, const T&)>;
    using AtEnd = Function<void(Step&, const std::exception_ptr&)>;

    Step(Ptr<Receiver<R>> down, OnValue value, AtEnd end = {})
        : Pipe<T, R>(std::move(down)), _value(std::move(value)), _end(std::move(end))
    {
    }

private:
    void OnNext(const T& value) override
    {
        try {
            _value(*this, value);
        } catch (...) {
            this->Finish(std::current_exception());
        }
    }
    void OnEnd(const std::exception_ptr& error) override
    {
        if (!_end) return Pipe<T, R>::OnEnd(error);
        try {
            _end(*this, error);
        } catch (...) {
            Pipe<T, R>::OnEnd(std::current_exception());
        }
    }

    OnValue _value;
    AtEnd _end;
};

// The two most frequent steps have links of their own: one call less for each value.
template<class T> class Sieve final : public Pipe<T, T> {
public:
    Sieve(Ptr<Receiver<T>> down, Function<bool(const T&)> test) : Pipe<T, T>(std::move(down)), _test(std::move(test)) {}

private:
    void OnNext(const T& value) override
    {
        bool passes = false;
        try {
            passes = _test(value);
        } catch (...) {
            return this->Finish(std::current_exception());
        }
        if (passes) this->Emit(value);
    }
    Function<bool(const T&)> _test;
};

template<class T, class R> class Converter final : public Pipe<T, R> {
public:
    Converter(Ptr<Receiver<R>> down, Function<R(const T&)> function)
        : Pipe<T, R>(std::move(down)), _function(std::move(function))
    {
    }

private:
    void OnNext(const T& value) override
    {
        std::optional<R> result;
        try {
            result.emplace(_function(value));
        } catch (...) {
            return this->Finish(std::current_exception());
        }
        this->Emit(*result);
    }
    Function<R(const T&)> _function;
};

// Where several streams run into one. It ends by itself when all of them have ended, unless one of them says otherwise.
class JointBase : public Link {
public:
    void Enter(Link& inlet);
    void Exit(Link& inlet);
    // An inlet has ended. Without a function for that, the joint ends with its last one.
    void End(Link& inlet, const std::exception_ptr& error, const Function<void()>& completed);
    virtual void Finish(const std::exception_ptr& error = {}) = 0;
    void FinishIfIdle();
    void KeepOnly(const Disposable* one);  // none: the newest
    void Hold() { ++_held; }               // more streams will come
    void Release();

protected:
    void OnStop() override;

private:
    std::vector<Link*> _inlets;
    int _held = 0;
};

template<class T> class Inlet final : public Receiver<T> {
public:
    Inlet(Ptr<JointBase> joint, Function<void(const T&)> next, Function<void()> completed)
        : _joint(std::move(joint)), _next(std::move(next)), _completed(std::move(completed))
    {
        _joint->Enter(*this);
    }
    ~Inlet() override { _joint->Exit(*this); }

private:
    void OnNext(const T& value) override
    {
        try {
            _next(value);
        } catch (...) {
            _joint->Finish(std::current_exception());
        }
    }
    void OnEnd(const std::exception_ptr& error) override { _joint->End(*this, error, _completed); }
    void OnStop() override { _joint->Exit(*this); }

    Ptr<JointBase> _joint;
    Function<void(const T&)> _next;
    Function<void()> _completed;
};

template<class R> class Joint : public JointBase {
public:
    explicit Joint(Ptr<Receiver<R>> down) : _down(std::move(down)) { _down->Join(*this); }
    ~Joint() override { _down->Leave(*this); }

    void Emit(const R& value) { _down->Next(value); }
    void Finish(const std::exception_ptr& error = {}) override
    {
        const Ptr<Joint> keep(this);
        Stop();
        _down->End(error);
    }

    // The functions may use this joint: each inlet owns it. It takes on nothing once it has ended.
    template<class T>
    Subscription Listen(const Stream<T>& stream, Function<void(const T&)> next, Function<void()> completed = {})
    {
        if (!IsOpen()) return {};
        const auto inlet = New<Inlet<T>>(Ptr<JointBase>(this), std::move(next), std::move(completed));
        stream.Connect(inlet);
        return Subscription(inlet);
    }

private:
    Ptr<Receiver<R>> _down;
};

template<class T, class F> class Made final : public Source<T> {
public:
    explicit Made(F connect) : _connect(std::move(connect)) {}
    void Connect(const Ptr<Receiver<T>>& down) override { _connect(down); }

private:
    F _connect;
};

}

}
