#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <type_traits>
#include <variant>
#include <vector>

// What members of a room tell each other in properties and events: plain values, lists and tables of them.
namespace engine::net {

class Reader;
class Writer;
struct Value;

struct Key : std::variant<std::int32_t, std::string> {
    using variant::variant;
};

using List = std::vector<Value>;
using Table = std::map<Key, Value>;

// The order is that of the kinds on the way; new kinds go to the end.
struct Value : std::variant<std::monostate, bool, std::int32_t, float, std::string, List, Table> {
    using variant::variant;

    template<class E>
        requires std::is_enum_v<E>
    Value(E number) : variant(static_cast<std::int32_t>(number))
    {
    }

    bool IsNone() const { return index() == 0; }

    template<class T> const T* As() const  // none if it is of another kind
    {
        return std::get_if<T>(this);
    }
};

// The value under a key, or none if there is no such key or its value is of another kind.
template<class T> const T* Find(const Table& table, const Key& key)
{
    const auto found = table.find(key);
    return found == table.end() ? nullptr : found->second.template As<T>();
}

// Takes changes over: a value of none removes its key.
void Merge(Table& table, const Table& changes);

void Write(Writer& writer, const Key& key);
void Write(Writer& writer, const Value& value);
void Write(Writer& writer, const Table& table);
void Read(Reader& reader, Key& key);
void Read(Reader& reader, Value& value);
void Read(Reader& reader, Table& table);

}
