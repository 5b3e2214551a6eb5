#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

namespace engine {

// Something shared that counts its owners. Everything runs on one thread, so the count is a plain number.
class Counted {
public:
    Counted() = default;
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;

protected:
    virtual ~Counted() = default;

private:
    template<class T> friend class Ptr;
    std::uint32_t _owners = 0;
};

// An owner. Never make one of `this` in a constructor: it would delete the object at once.
template<class T> class Ptr {
public:
    Ptr() = default;
    Ptr(std::nullptr_t) {}
    explicit Ptr(T* object) : _object(object) { Take(); }
    Ptr(const Ptr& other) : _object(other._object) { Take(); }
    Ptr(Ptr&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
    template<class U>
        requires std::is_convertible_v<U*, T*>
    Ptr(const Ptr<U>& other) : _object(other.Get())
    {
        Take();
    }
    template<class U>
        requires std::is_convertible_v<U*, T*>
    Ptr(Ptr<U>&& other) noexcept : _object(other.Release())
    {
    }
    ~Ptr() { Let(); }

    Ptr& operator=(Ptr other) noexcept
    {
        std::swap(_object, other._object);
        return *this;
    }

    T* Get() const { return _object; }
    T* Release() { return std::exchange(_object, nullptr); }  // keeps the count: another owner takes over
    T* operator->() const { return _object; }
    T& operator*() const { return *_object; }
    explicit operator bool() const { return _object != nullptr; }
    bool operator==(const Ptr& other) const { return _object == other._object; }

private:
    void Take() const
    {
        if (_object) ++static_cast<Counted*>(_object)->_owners;
    }
    void Let()
    {
        if (!_object) return;
        auto* counted = static_cast<Counted*>(std::exchange(_object, nullptr));
        if (--counted->_owners == 0) delete counted;
    }

    T* _object = nullptr;
};

template<class T, class... A> Ptr<T> New(A&&... arguments) { return Ptr<T>(new T(std::forward<A>(arguments)...)); }

}
