#pragma once

#include <cstdint>
#include <exception>

#include "engine/core/counted.h"

// How a running chain hangs together.
//
// The link above owns the link below; the one below holds a plain pointer up, only to say stop. Whoever delivers keeps
// its receiver alive meanwhile, and a link lets go of the one below only when it dies itself, so nothing that is being
// called can vanish. When a source disappears without a word, the whole chain below it is freed.

namespace engine {

class Link;

// What a link sees of the one above.
class Upstream {
protected:
    ~Upstream() = default;

private:
    friend class Link;
    virtual void Drop(Link& below) = 0;  // `below` wants nothing more
};

// Whatever can be ended early, once.
class Disposable : public Counted {
public:
    virtual void Dispose() = 0;
    virtual bool IsDisposed() const = 0;  // or ended by itself
};

class Link : public Disposable, public Upstream {
public:
    bool IsOpen() const { return _open; }
    void Dispose() final { Stop(); }
    bool IsDisposed() const final { return !_open; }

    void Stop()
    {
        if (!_open) return;
        const Ptr<Link> keep(this);
        _open = false;
        OnStop();
        if (auto* up = std::exchange(_up, nullptr)) up->Drop(*this);
    }

    // The one above takes the link on, and may remember where it put it.
    void Join(Upstream& up, std::uint32_t place = 0)
    {
        _up = &up;
        _place = place;
    }
    void Leave(const Upstream& up)
    {
        if (_up == &up) _up = nullptr;
    }
    std::uint32_t Place() const { return _place; }

protected:
    virtual void OnStop() {}  // a chance to let go of more than the one above
    void Drop(Link&) override { Stop(); }

    bool Close()
    {
        _up = nullptr;
        return std::exchange(_open, false);
    }

private:
    Upstream* _up = nullptr;
    std::uint32_t _place = 0;
    bool _open = true;
};

// Hears of at most one end, with or without an error.
class Listener : public Link {
public:
    void End(const std::exception_ptr& error = {})
    {
        if (Close()) OnEnd(error);
    }

protected:
    virtual void OnEnd(const std::exception_ptr& error) = 0;
};

// And takes values before it.
template<class T> class Receiver : public Listener {
public:
    void Next(const T& value)
    {
        if (IsOpen()) OnNext(value);
    }

protected:
    virtual void OnNext(const T& value) = 0;
};

// A link that hands on to one below.
template<class T, class R> class Pipe : public Receiver<T> {
public:
    explicit Pipe(Ptr<Receiver<R>> down) : _down(std::move(down)) { _down->Join(*this); }
    ~Pipe() override { _down->Leave(*this); }

    void Emit(const R& value) { _down->Next(value); }
    void Finish(const std::exception_ptr& error = {})  // ends below before the source does
    {
        this->Stop();
        _down->End(error);
    }
    bool Wanted() const { return _down->IsOpen(); }

protected:
    void OnEnd(const std::exception_ptr& error) override { _down->End(error); }

private:
    Ptr<Receiver<R>> _down;
};

}
