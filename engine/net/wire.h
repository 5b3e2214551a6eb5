#pragma once

#include <tuple>
#include <type_traits>
#include <vector>

#include "engine/core/fields.h"
#include "engine/core/geometry.h"
#include "engine/net/binary.h"
#include "engine/net/value.h"

// How values travel between members. A record goes as the bytes of its FIELDS, one behind the other, and a reference as
// the number of the shared object. A record whose bytes are laid down brings its own pair, beside it:
//
//     void Write(Writer& writer, const DamageInfo& info);
//     void Read(Reader& reader, DamageInfo& info);
//
// (Inside another record it goes as its FIELDS too.) What others send is not to be trusted: a value that is cut off, no
// finite number or no member of its enumeration is a FormatException.
namespace engine {
class Entity;
}

namespace engine::net {

// Who knows the objects by their numbers.
class SharedObjects {
public:
    virtual Entity* FindShared(std::int32_t id) const = 0;  // none: it has ended, or never was

protected:
    ~SharedObjects() = default;
};

void WriteAny(Writer& writer, const Type& type, const void* value);
void ReadAny(Reader& reader, const Type& type, void* value);
float ReadFinite(Reader& reader);

template<class T> void Write(Writer& writer, const T& value)
{
    if constexpr (std::is_same_v<T, bool>) {
        writer.Bool(value);
    } else if constexpr (std::is_same_v<T, std::int32_t>) {
        writer.Int32(value);
    } else if constexpr (std::is_same_v<T, float>) {
        writer.Float(value);
    } else {
        WriteAny(writer, TypeOf<T>(), &value);
    }
}
template<class T> void Read(Reader& reader, T& value)
{
    if constexpr (std::is_same_v<T, bool>) {
        value = reader.Bool();
    } else if constexpr (std::is_same_v<T, std::int32_t>) {
        value = reader.Int32();
    } else if constexpr (std::is_same_v<T, float>) {
        value = ReadFinite(reader);
    } else {
        ReadAny(reader, TypeOf<T>(), &value);
    }
}

inline void Write(Writer& writer, const Vector3& v) { writer.Float(v.x), writer.Float(v.y), writer.Float(v.z); }
inline void Read(Reader& reader, Vector3& v)
{
    v.x = ReadFinite(reader), v.y = ReadFinite(reader), v.z = ReadFinite(reader);
}

// An event's content: one value, or a list of several. What is of other kinds is a FormatException.
//
//     const auto [item, count] = Take<std::string, int>(event.Content);
void TakePlain(const Value& value, const Type& type, void* to);
const List& TakeList(const Value& value, std::size_t count);
template<class... T> std::tuple<T...> Take(const Value& content)
{
    std::tuple<T...> taken;
    const Value* next = sizeof...(T) == 1 ? &content : TakeList(content, sizeof...(T)).data();
    std::apply([&](auto&... one) { (TakePlain(*next++, TypeOf<T>(), &one), ...); }, taken);
    return taken;
}

template<class T> void Write(Writer& writer, const std::vector<T>& list)
{
    writer.Count(list.size());
    for (const T& one : list) Write(writer, one);
}
template<class T> void Read(Reader& reader, std::vector<T>& list)
{
    list.clear();
    for (auto left = reader.Count(); left > 0; --left) Read(reader, list.emplace_back());
}

}
