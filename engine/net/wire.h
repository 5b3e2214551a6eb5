#pragma once

#include <tuple>
#include <type_traits>
#include <vector>

#include "engine/core/exception.h"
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
// member of its enumeration, or no finite number up to a thousand million is a FormatException.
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
float ReadSound(Reader& reader);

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
        value = ReadSound(reader);
    } else {
        ReadAny(reader, TypeOf<T>(), &value);
    }
}

inline void Write(Writer& writer, const Vector3& v) { writer.Float(v.x), writer.Float(v.y), writer.Float(v.z); }
inline void Read(Reader& reader, Vector3& v)
{
    v.x = ReadSound(reader), v.y = ReadSound(reader), v.z = ReadSound(reader);
}

// What an object was made with, or an event's content: a list, or one value alone. What is of other kinds, or no
// such number, is a FormatException; a float that may be missing is one that may be no number.
//
//     const auto [item, count] = Take<std::string, int>(event.Content);
void TakePlain(const Value& value, const Type& type, void* to);
template<class... T> std::tuple<T...> Take(const List& list)
{
    if (list.size() != sizeof...(T)) throw FormatException("a list of " + std::to_string(list.size()));
    std::tuple<T...> taken;
    auto next = list.begin();
    std::apply([&](auto&... one) { (TakePlain(*next++, TypeOf<T>(), &one), ...); }, taken);
    return taken;
}
template<class... T> std::tuple<T...> Take(const Value& content)
{
    const auto* list = content.As<List>();
    return list ? Take<T...>(*list) : Take<T...>(List{content});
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
