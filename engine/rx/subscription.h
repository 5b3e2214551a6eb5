#pragma once

#include <vector>

#include "engine/core/function.h"
#include "engine/rx/link.h"

namespace engine {

class Life;

// A running subscription, or anything else that can be ended. Copies share it; letting go of it ends nothing, so say
// whose it is: AddTo(this), AddTo(life), or Detach() for one that runs on until its source ends.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;  // nothing to end
    explicit Subscription(Ptr<Disposable> running) : _running(std::move(running)) {}
    static Subscription Of(Function<void()> atDispose);  // runs it once; what it throws is logged

    void Dispose() const
    {
        if (const auto running = _running) running->Dispose();
    }
    bool IsDisposed() const { return !_running || _running->IsDisposed(); }

    void AddTo(Life& life) const;
    template<class Owner>
        requires requires(Owner& owner) { owner.life; }
    void AddTo(Owner& owner) const
    {
        AddTo(owner.life);
    }
    template<class Owner> void AddTo(Owner* owner) const { AddTo(*owner); }
    void Detach() const {}

    const Ptr<Disposable>& Running() const { return _running; }

private:
    Ptr<Disposable> _running;
};

// What ends together. A member named `life` makes its class an owner of subscriptions and flows.
class Life {
public:
    Life() = default;
    Life(const Life&) = delete;
    Life& operator=(const Life&) = delete;
    ~Life() { Dispose(); }

    void Add(const Ptr<Disposable>& one);  // ends it at once if this is over
    void Remove(const Subscription& one);  // and ends it
    void Clear();                          // ends all; more may be added
    void Dispose();                        // ends all, and whatever comes later
    bool IsOver() const { return _over; }
    std::size_t Count() const;

    // Outlives this and tells whether it is over. For what is made now and may run later.
    struct Pass : Counted {
        Life* life = nullptr;  // none when it is over
    };
    const Ptr<Pass>& Token();

private:
    std::vector<Ptr<Disposable>> _all;
    Ptr<Pass> _pass;
    std::size_t _sweepAt = 16;
    bool _over = false;
};

// Ends what it holds when it goes out of scope.
class Scoped {
public:
    Scoped() = default;
    explicit Scoped(Subscription held) : _held(std::move(held)) {}
    Scoped(Scoped&& other) noexcept : _held(std::exchange(other._held, {})) {}
    Scoped& operator=(Scoped&& other) noexcept
    {
        std::exchange(_held, std::exchange(other._held, {})).Dispose();
        return *this;
    }
    ~Scoped() { _held.Dispose(); }

private:
    Subscription _held;
};

// Holds one at a time: a new one ends the old.
class SerialSubscription {
public:
    SerialSubscription() = default;
    SerialSubscription(const SerialSubscription&) = delete;
    SerialSubscription& operator=(const SerialSubscription&) = delete;
    ~SerialSubscription() { Dispose(); }

    SerialSubscription& operator=(Subscription next)
    {
        if (_over) {
            next.Dispose();
        } else {
            std::exchange(_held, next).Dispose();  // the last step: it may destroy this
        }
        return *this;
    }
    void Clear() { std::exchange(_held, {}).Dispose(); }
    void Dispose()
    {
        _over = true;
        Clear();
    }
    bool IsRunning() const { return !_held.IsDisposed(); }

private:
    Subscription _held;
    bool _over = false;
};

}
