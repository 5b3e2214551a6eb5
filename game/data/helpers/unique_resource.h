#pragma once

#include <utility>

namespace Orvane {

// Holds one thing that can be disposed of; a new one disposes of the old.
template<class T> class UniqueResource {
public:
    UniqueResource() = default;
    UniqueResource(const UniqueResource&) = delete;
    UniqueResource& operator=(const UniqueResource&) = delete;
    ~UniqueResource() { Dispose(); }

    const T& Value() const { return _value; }
    void Set(T value)
    {
        if (_disposed) {
            if (value) value->Dispose();
        } else if (_value && _value != value) {
            _value->Dispose();
        }
        _value = std::move(value);
    }
    bool HasValue() const { return static_cast<bool>(_value); }
    void Dispose()
    {
        if (!std::exchange(_disposed, true) && _value) _value->Dispose();
    }

private:
    T _value{};  // a pointer
    bool _disposed = false;
};

}
