#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/bytes.h"

namespace engine::net {

class SharedObjects;

// Puts values one behind the other, numbers with their highest byte first.
class Writer {
public:
    void Byte(std::uint8_t value) { _bytes.push_back(value); }
    void Bool(bool value) { Byte(value); }
    void Int16(std::int16_t value) { Number(value); }
    void Int32(std::int32_t value) { Number(value); }
    void Int64(std::int64_t value) { Number(value); }
    void Float(float value);
    void Count(std::size_t count) { Int32(static_cast<std::int32_t>(count)); }
    void String(std::string_view text);  // its length in bytes, then the bytes

    const Bytes& Written() const { return _bytes; }
    Bytes Take() { return std::move(_bytes); }

private:
    template<class T> void Number(T value)
    {
        for (int shift = sizeof(T) * 8 - 8; shift >= 0; shift -= 8) Byte(static_cast<std::uint8_t>(value >> shift));
    }

    Bytes _bytes;
};

// Takes them out again. What the bytes do not hold is a FormatException, so whatever a reader hands out is whole.
// It looks at the bytes where they lie; they have to outlive it.
class Reader {
public:
    explicit Reader(ByteView bytes, const SharedObjects* objects = nullptr) : _rest(bytes), _objects(objects) {}

    std::uint8_t Byte() { return Next(1)[0]; }
    bool Bool();
    std::int16_t Int16() { return Number<std::int16_t>(); }
    std::int32_t Int32() { return Number<std::int32_t>(); }
    std::int64_t Int64() { return Number<std::int64_t>(); }
    float Float();
    std::size_t Count();  // how many elements follow: never more than there are bytes left
    ByteView Part();      // what String wrote, where it lies
    std::string String();

    bool AtEnd() const { return _rest.empty(); }
    void End() const;  // nothing may be left over

    const SharedObjects* Objects() const { return _objects; }  // those that the bytes may speak of

private:
    ByteView Next(std::size_t count);

    template<class T> T Number()
    {
        std::uint64_t value = 0;
        for (const auto byte : Next(sizeof(T))) value = value << 8 | byte;
        return static_cast<T>(value);
    }

    ByteView _rest;
    const SharedObjects* _objects;
};

}
