/*
 * Turns keys, values and tables into bytes and back. A key or value goes as one byte for its kind,
 * then its content, and lists and tables repeat this inside. Reading takes the same path backwards
 * and refuses unknown kinds, whose length it couldn't know.
 */
#include "engine/net/value.h"

#include "engine/core/exception.h"
#include "engine/net/binary.h"

namespace engine::net {

namespace {

// Values from outside may not nest without end: each level costs stack.
constexpr int deepest = 16;

void Put(Writer&, std::monostate) {}
void Put(Writer& writer, bool value) { writer.Bool(value); }
void Put(Writer& writer, std::int32_t value) { writer.Int32(value); }
void Put(Writer& writer, float value) { writer.Float(value); }
void Put(Writer& writer, const std::string& value) { writer.String(value); }
void Put(Writer& writer, const Table& table) { Write(writer, table); }

void Put(Writer& writer, const List& list)
{
    writer.Count(list.size());
    for (const auto& value : list) Write(writer, value);
}

// The kind is the position in the variant, so the switches below must follow that order. Keys and
// values count separately: a string is 1 as a key, but 4 as a value.
template<class Variant> void PutKind(Writer& writer, const Variant& value)
{
    writer.Byte(static_cast<std::uint8_t>(value.index()));
    std::visit([&](const auto& plain) { Put(writer, plain); }, value);
}

Table TakeTable(Reader& reader, int depth);

Value TakeValue(Reader& reader, int depth)
{
    // The outermost value has depth 0, so 16 still passes and 17 is refused.
    if (depth > deepest) throw FormatException("values nested too deep");
    switch (const auto kind = reader.Byte()) {
        case 0:
            return {};
        case 1:
            return reader.Bool();
        case 2:
            return reader.Int32();
        case 3:
            return reader.Float();
        case 4:
            return reader.String();
        case 5: {
            List list;
            for (auto left = reader.Count(); left > 0; --left) list.push_back(TakeValue(reader, depth + 1));
            return list;
        }
        case 6:
            return TakeTable(reader, depth + 1);
        default:
            throw FormatException("no kind of value: " + std::to_string(kind));
    }
}

Key TakeKey(Reader& reader)
{
    switch (const auto kind = reader.Byte()) {
        case 0:
            return reader.Int32();
        case 1:
            return reader.String();
        default:
            throw FormatException("no kind of key: " + std::to_string(kind));
    }
}

Table TakeTable(Reader& reader, int depth)
{
    Table table;
    for (auto left = reader.Count(); left > 0; --left) {
        // Read in a statement of its own, since the order in which arguments are evaluated isn't
        // fixed. If a key comes twice, the later value stays.
        auto key = TakeKey(reader);
        table.insert_or_assign(std::move(key), TakeValue(reader, depth));
    }
    return table;
}

}

// Works on the top level only: a table inside is replaced whole. {a: 1, b: 2} with {a: none, c: 3}
// becomes {b: 2, c: 3}.
void Merge(Table& table, const Table& changes)
{
    for (const auto& [key, value] : changes) {
        if (value.IsNone()) {
            table.erase(key);
        } else {
            table.insert_or_assign(key, value);
        }
    }
}

void Write(Writer& writer, const Key& key) { PutKind(writer, key); }
void Write(Writer& writer, const Value& value) { PutKind(writer, value); }

// Has no kind byte before it, unlike a table inside a Value, so the two can't be read for each
// other.
void Write(Writer& writer, const Table& table)
{
    writer.Count(table.size());
    for (const auto& [key, value] : table) {
        Write(writer, key);
        Write(writer, value);
    }
}

// In all three the target is assigned only after everything was read, so an exception leaves it as
// it was.
void Read(Reader& reader, Key& key) { key = TakeKey(reader); }
void Read(Reader& reader, Value& value) { value = TakeValue(reader, 0); }
void Read(Reader& reader, Table& table) { table = TakeTable(reader, 0); }

}
