#pragma once

#include <coroutine>
#include <string_view>
#include <tuple>

#include "engine/rx/stream.h"

// Steps in order, written as one function that is itself a stream of one value:
//
//     Flow<Unit> Title::Enter()
//     {
//         co_await StartButton.OnClick();
//         const Scoped overlay{co_await Loading()};     // released however the flow ends
//         co_await LoadMasterData().Last();
//         co_return co_await EnterHome();
//     }
//
// `co_await s` takes the first value and ends the subscription. A stream that ends without one ends the flow quietly,
// an error is thrown at the co_await, and dropping the subscription destroys the flow with all it holds. A flow runs
// once and starts when it is subscribed. One that is a member function ends quietly with its object, which must have a
// `life`.
//
// An event that is raised while a flow is busy is lost to it: where each one counts, use a chain. Don't await inside
// braces beside other values: name the value before.
//
// Ownership: the awaited stream owns the waiter, the waiter the routine, the routine its frame. One function alone,
// Routine::Resume, runs and frees frames, and never from inside.

namespace engine {

template<class T> class Flow;

namespace rx {

// Lies in the owner's life in place of a link, which it doesn't keep alive.
class Leash final : public Disposable {
public:
    explicit Leash(Link& held) : _held(&held) {}
    void Cut() { _held = nullptr; }
    void Dispose() override
    {
        if (auto* held = std::exchange(_held, nullptr)) held->Stop();
    }
    bool IsDisposed() const override { return !_held; }

private:
    Link* _held;
};

class RoutineBase : public Link {
public:
    ~RoutineBase() override;

    void EndWith(Life& owner);
    void Wake()  // something awaited has come
    {
        if (!_running) Resume();
    }
    void Quit() { _quiet = true; }  // the awaited stream had no value
    bool IsStopping() const { return !IsOpen(); }
    void SetError(std::exception_ptr error) { _error = std::move(error); }

protected:
    explicit RoutineBase(std::coroutine_handle<> frame) : _frame(frame) {}

    void Resume();
    void OnStop() override;
    void FreeFrame();
    virtual void Tell(bool withValue, const std::exception_ptr& error) = 0;

private:
    std::coroutine_handle<> _frame;
    Ptr<Leash> _leash;
    std::exception_ptr _error;
    bool _running = false;
    bool _quiet = false;
};

template<class T> class Routine final : public RoutineBase {
public:
    explicit Routine(std::coroutine_handle<> frame) : RoutineBase(frame) {}
    ~Routine() override
    {
        if (_down) _down->Leave(*this);
    }

    void Begin(const Ptr<Receiver<T>>& down)
    {
        if (std::exchange(_begun, true)) throw InvalidOperationException("a flow runs once; wrap the call in Defer");
        if (!IsOpen()) return down->End();  // its object is gone
        _down = down;
        _down->Join(*this);
        Resume();
    }
    void SetValue(T value) { _value = std::move(value); }

private:
    void Tell(bool withValue, const std::exception_ptr& error) override
    {
        const auto down = std::exchange(_down, {});
        if (!down) return;
        if (withValue && _value) down->Next(*_value);
        down->End(error);
    }

    Ptr<Receiver<T>> _down;
    std::optional<T> _value;
    bool _begun = false;
};

template<class T> class Await {
public:
    Await(RoutineBase& routine, Stream<T> source) : _routine(routine), _source(std::move(source)) {}
    Await(const Await&) = delete;
    ~Await()
    {
        if (auto* waiter = std::exchange(_waiter, nullptr)) waiter->Forget();
    }

    bool await_ready()
    {
        if (_routine.IsStopping()) return false;  // it was ended by its own last step, and begins nothing more
        const auto waiter = New<Waiter>(*this, _routine);
        _waiter = waiter.Get();
        std::exchange(_source, {}).Connect(waiter);
        return !_routine.IsStopping() && (_value || _error);
    }
    void await_suspend(std::coroutine_handle<>) const {}
    auto await_resume()
    {
        if (_error) std::rethrow_exception(_error);
        if constexpr (!std::is_same_v<T, Unit>) return T(std::move(*_value));
    }

private:
    class Waiter final : public Receiver<T> {
    public:
        Waiter(Await& await, RoutineBase& routine) : _await(&await), _routine(&routine) {}
        ~Waiter() override
        {
            if (_await) _await->_waiter = nullptr;
        }
        void Forget()
        {
            _await = nullptr;
            this->Stop();
        }

    private:
        void OnNext(const T& value) override
        {
            _await->_value = value;
            this->Stop();
            Done();
        }
        void OnEnd(const std::exception_ptr& error) override
        {
            if (!_await) return;
            _await->_error = error;
            if (!error) _routine->Quit();
            Done();
        }
        void Done()
        {
            if (_await) std::exchange(_await, nullptr)->_waiter = nullptr;
            std::exchange(_routine, {})->Wake();
        }

        Await* _await;
        Ptr<RoutineBase> _routine;
    };

    RoutineBase& _routine;
    Stream<T> _source;
    Waiter* _waiter = nullptr;
    std::optional<T> _value;
    std::exception_ptr _error;
};

template<class T>
concept HasLife = requires(T& object) { static_cast<Life&>(object.life); };

template<class T> class PromiseBase {
public:
    Flow<T> get_return_object();
    std::suspend_always initial_suspend() const { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void unhandled_exception() { _routine->SetError(std::current_exception()); }

    template<class S> auto await_transform(S&& source)
    {
        return Await<Element<std::remove_cvref_t<S>>>(*_routine, AsStream(std::forward<S>(source)));
    }

protected:
    virtual std::coroutine_handle<> Frame() = 0;
    ~PromiseBase() = default;

    Routine<T>* _routine = nullptr;
    Life* _owner = nullptr;
};

template<class T> class PromiseOf : public PromiseBase<T> {
public:
    void return_value(T value) { this->_routine->SetValue(std::move(value)); }
};
template<> class PromiseOf<Unit> : public PromiseBase<Unit> {
public:
    void return_void() { _routine->SetValue({}); }
};

template<class A>
constexpr bool keepsItsValue =
    !std::is_reference_v<A> && !std::is_same_v<A, std::string_view> && !std::is_same_v<A, const char*>;

template<class T, class... A> class Promise final : public PromiseOf<T> {
public:
    Promise() = default;
    template<class First, class... Rest> explicit Promise(First& first, Rest&...)
    {
        using Declared = std::tuple_element_t<0, std::tuple<A...>>;
        if constexpr (std::is_lvalue_reference_v<Declared>) {
            static_assert(HasLife<First>, "the object whose member is a flow needs a `life`, which ends its flows");
            this->_owner = &first.life;
        } else {
            static_assert(keepsItsValue<Declared>, "a flow outlives its call: take parameters by value");
        }
        CheckRest<A...>();
    }

private:
    template<class, class... Others> static constexpr void CheckRest()
    {
        static_assert((keepsItsValue<Others> && ...), "a flow outlives its call: take parameters by value");
    }
    std::coroutine_handle<> Frame() override { return std::coroutine_handle<Promise>::from_promise(*this); }
};

}

template<class T> class [[nodiscard]] Flow {
public:
    explicit Flow(Ptr<rx::Routine<T>> routine) : _routine(std::move(routine)) {}

    operator Stream<T>() const
    {
        return Stream<T>::Make([routine = _routine](const Ptr<Receiver<T>>& down) { routine->Begin(down); });
    }
    Subscription Subscribe(Function<void(const T&)> next = {}, Function<void(const std::exception_ptr&)> error = {},
                           Function<void()> completed = {}) const
    {
        return Stream<T>(*this).Subscribe(std::move(next), std::move(error), std::move(completed));
    }

private:
    Ptr<rx::Routine<T>> _routine;
};

template<class T> Stream<T> AsStream(const Flow<T>& flow) { return flow; }

template<class T> Flow<T> rx::PromiseBase<T>::get_return_object()
{
    const auto routine = New<Routine<T>>(Frame());
    _routine = routine.Get();
    if (_owner) routine->EndWith(*_owner);
    return Flow<T>(routine);
}

// The stream as something of the owner's: it doesn't start after the owner's life and ends quietly with it. So the
// functions in it may use the owner, whoever listens and however long.
template<class T> Stream<T> EndWith(Life& owner, const Stream<T>& stream)
{
    struct Held final : Pipe<T, T> {
        explicit Held(Ptr<Receiver<T>> down) : Pipe<T, T>(std::move(down)), leash(New<rx::Leash>(*this)) {}
        ~Held() override { leash->Cut(); }
        void OnNext(const T& value) override { this->Emit(value); }
        void OnStop() override { this->Finish(); }  // tells those below, unless it came from them
        Ptr<rx::Leash> leash;
    };
    return Stream<T>::Make([token = owner.Token(), stream](const Ptr<Receiver<T>>& down) {
        if (!token->life) return down->End();
        const auto held = New<Held>(down);
        token->life->Add(held->leash);
        stream.Connect(held);
    });
}

}

template<class T, class... A> struct std::coroutine_traits<engine::Flow<T>, A...> {
    using promise_type = engine::rx::Promise<T, A...>;
};
