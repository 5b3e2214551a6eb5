#pragma once

#include <algorithm>

#include "engine/rx/stream.h"

namespace engine {

namespace rx {

// The listeners of a subject, in the order in which they came, whatever they listen to.
class Listeners : public Upstream {
public:
    bool HasListeners() const { return _all.size() > _left; }
    bool HasEnded() const { return _ended; }

protected:
    ~Listeners();
    bool Add(const Ptr<Listener>& one);  // false: it came too late, and was told of the end
    void EndAll(const std::exception_ptr& error);
    void LeaveAll();
    void Drop(Link& below) override;
    void Sweep();

    std::vector<Ptr<Listener>> _all;
    std::size_t _left = 0;  // places that are empty
    int _delivering = 0;

private:
    bool _ended = false;
    std::exception_ptr _error;
};

// It outlives its subject while it delivers.
template<class T> class Hub : public Source<T>, public Listeners {
public:
    void Connect(const Ptr<Receiver<T>>& down) override
    {
        // It listens before it gets the current value: what it does with that may change the value, or end this.
        if (Add(down)) Replay(*down);
    }

    // Who comes while a value is delivered hears the next one; who leaves hears nothing more.
    void Next(const T& value)
    {
        if (_all.empty()) return;
        const Ptr<Hub> keep(this);
        ++_delivering;
        for (std::size_t i = 0, count = _all.size(); i < count && i < _all.size(); ++i) {
            if (const auto listener = _all[i]) static_cast<Receiver<T>&>(*listener).Next(value);
        }
        if (--_delivering == 0 && _left > 0) Sweep();
    }

    void End(const std::exception_ptr& error = {})
    {
        const Ptr<Hub> keep(this);
        EndAll(error);
    }
    void Silence()  // who listens hears nothing more, not even an end
    {
        const Ptr<Hub> keep(this);
        LeaveAll();
    }

protected:
    virtual void Replay(Receiver<T>&) {}
};

}

// A stream that is told its values. When it dies its listeners are completed, so that nothing waits for ever.
template<class T> class Subject : public Stream<T> {
public:
    Subject() : Subject(New<rx::Hub<T>>()) {}
    Subject(const Subject&) = delete;
    Subject& operator=(const Subject&) = delete;
    ~Subject() { _hub->End(); }

    void OnNext(const T& value) { _hub->Next(value); }
    void OnNext()
        requires std::same_as<T, Unit>
    {
        _hub->Next({});
    }
    void OnError(const std::exception_ptr& error) { _hub->End(error); }  // late subscribers get it too
    void OnCompleted() { _hub->End(); }
    void Dispose() { _hub->Silence(); }
    bool HasObservers() const { return _hub->HasListeners(); }
    bool HasEnded() const { return _hub->HasEnded(); }

protected:
    explicit Subject(Ptr<rx::Hub<T>> hub) : Stream<T>(Ptr<Source<T>>(hub)), _hub(std::move(hub)) {}
    rx::Hub<T>& Hub() const { return *_hub; }

private:
    Ptr<rx::Hub<T>> _hub;
};

// One value or one failure, which late subscribers get as well.
template<class T> class ResultSubject : public Subject<T> {
public:
    ResultSubject() : Subject<T>(New<Kept>()) {}

    void OnNext(const T& value)  // the first counts, and completes
    {
        const Ptr<Kept> kept(&static_cast<Kept&>(this->Hub()));  // a listener may destroy this subject
        if (kept->value || kept->HasEnded()) return;
        kept->value = value;
        kept->Next(value);
        kept->End();
    }
    bool HasValue() const { return static_cast<Kept&>(this->Hub()).value.has_value(); }

private:
    struct Kept final : rx::Hub<T> {
        std::optional<T> value;
        void Connect(const Ptr<Receiver<T>>& down) override
        {
            if (value) down->Next(*value);
            rx::Hub<T>::Connect(down);
        }
    };
};

// A value that can be watched: subscribers get the current one, then each change.
template<class T> class Property : public Subject<T> {
public:
    Property() : Property(T{}) {}
    explicit Property(T value) : Subject<T>(New<Holder>(std::move(value))) {}

    const T& Value() const { return Held().value; }
    void Set(T value)
    {
        if constexpr (std::equality_comparable<T>) {
            if (Held().value == value) return;
        }
        SetAndNotify(std::move(value));
    }
    void SetAndNotify(T value)  // also when it is the same
    {
        const Ptr<Holder> held(&Held());  // a listener may destroy this property
        held->value = std::move(value);
        const T now = held->value;  // or set it again
        held->Next(now);
    }
    Stream<T> Changes() const { return this->Skip(1); }

private:
    struct Holder final : rx::Hub<T> {
        explicit Holder(T first) : value(std::move(first)) {}
        void Replay(Receiver<T>& to) override { to.Next(T(value)); }
        T value;
    };
    Holder& Held() const { return static_cast<Holder&>(this->Hub()); }

    using Subject<T>::OnNext;
};

// A value that others may watch but not set: the latest of a stream, and none before its first.
template<class T> class ReadOnlyProperty : public Stream<T> {
public:
    explicit ReadOnlyProperty(const Stream<T>& source) : ReadOnlyProperty(source, New<Latest>()) {}
    ReadOnlyProperty(const Stream<T>& source, T first) : ReadOnlyProperty(source, New<Latest>(std::move(first))) {}
    ReadOnlyProperty(const ReadOnlyProperty&) = delete;
    ReadOnlyProperty& operator=(const ReadOnlyProperty&) = delete;
    ~ReadOnlyProperty()
    {
        _subscription.Dispose();
        _latest->value.reset();
        _latest->End();
    }

    bool HasValue() const { return _latest->value.has_value(); }
    const T& Value() const
    {
        if (!HasValue()) throw InvalidOperationException("the property has no value yet");
        return *_latest->value;
    }

private:
    struct Latest final : rx::Hub<T> {
        Latest() = default;
        explicit Latest(T first) : value(std::move(first)) {}
        void Connect(const Ptr<Receiver<T>>& down) override
        {
            if (this->HasEnded() && value) down->Next(T(*value));  // a source that has ended leaves its last value
            rx::Hub<T>::Connect(down);
        }
        void Replay(Receiver<T>& to) override
        {
            if (value) to.Next(T(*value));
        }
        std::optional<T> value;
    };
    ReadOnlyProperty(const Stream<T>& source, Ptr<Latest> latest) : Stream<T>(Ptr<Source<T>>(latest)), _latest(latest)
    {
        auto* to = latest.Get();  // outlives the subscription, which this property ends
        _subscription = source.Subscribe(
            [to](const T& value) {
                if constexpr (std::equality_comparable<T>) {
                    if (to->value && *to->value == value) return;
                }
                to->value = value;
                to->Next(value);
            },
            [to](const std::exception_ptr& error) { to->End(error); }, [to] { to->End(); });
    }

    Ptr<Latest> _latest;
    Subscription _subscription;
};

}
