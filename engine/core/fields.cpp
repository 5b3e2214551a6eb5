/*
 * Builds the tables of field names with offsets and of enumeration members with values, from the
 * source text that the macros keep as strings, and searches them. The names are views into that
 * text, not copies, so it must outlive the table. Searches run through a vector and return
 * pointers into it, or null when nothing matches.
 */
#include "engine/core/fields.h"

#include <charconv>

#include "engine/core/exception.h"

namespace engine {

namespace {

std::string_view Trimmed(std::string_view text)
{
    const auto first = text.find_first_not_of(" \t\n");
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\n") - first + 1);
}

// The next of the items that a macro wrote down with commas between.
std::string_view TakeItem(std::string_view& list)
{
    const auto comma = std::min(list.find(','), list.size());
    const auto item = Trimmed(list.substr(0, comma));
    list.remove_prefix(std::min(comma + 1, list.size()));
    return item;
}

std::optional<std::int64_t> Number(std::string_view text)
{
    // The sign and "0x" are taken off by hand, because from_chars does not accept the prefix.
    const bool negative = text.starts_with('-');
    if (negative) text.remove_prefix(1);
    const bool hex = text.starts_with("0x");
    if (hex) text.remove_prefix(2);
    std::int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, hex ? 16 : 10);
    // The whole text must be a number: "5x" and empty text give nothing.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return negative ? -value : value;
}

}

FieldTable::FieldTable(const std::type_info& record, std::string_view names, std::initializer_list<Item> items)
    : _typeName(engine::TypeName(record))
{
    for (const auto& item : items) {
        // Names and items advance in step, so a name is taken for a base as well, though it goes
        // unused.
        const auto name = TakeItem(names);
        if (item.type) {
            _fields.push_back({name, item.offset, item.type});
        } else {
            // Copies the base's fields and leaves its own table as it was. With the base at offset
            // 8, its field at 16 ends up at 24 in this record.
            for (auto field : item.base().All()) {
                field.offset += item.offset;
                _fields.push_back(field);
            }
        }
    }
}

FieldTable::FieldTable(const std::type_info& record, std::vector<Field> fields)
    : _typeName(engine::TypeName(record)), _fields(std::move(fields))
{
}

const Field* FieldTable::Find(std::string_view name, std::size_t* hint) const
{
    const std::size_t start = hint ? *hint : 0;
    for (std::size_t i = 0; i < _fields.size(); ++i) {
        // The hint may equal the number of fields after the last one was found; the remainder
        // wraps it to the start. With three fields, a find at 2 leaves 3, and the next search
        // begins at 0. An empty table never gets here.
        const std::size_t at = (start + i) % _fields.size();
        if (_fields[at].name != name) continue;
        if (hint) *hint = at + 1;
        return &_fields[at];
    }
    return nullptr;
}

EnumTable::EnumTable(std::string_view members)
{
    std::int64_t next = 0;
    while (!members.empty()) {
        const auto member = TakeItem(members);
        // A comma after the last member can leave an empty item.
        if (member.empty()) continue;
        const auto equals = member.find('=');
        if (equals != std::string_view::npos) {
            const auto text = Trimmed(member.substr(equals + 1));
            const auto shift = text.find("<<");
            // Without a shift, npos makes this the whole text. "1 << 3" is split into 1 and 3 and
            // gives 8.
            if (const auto number = Number(Trimmed(text.substr(0, shift)))) {
                next = *number;
                if (shift != std::string_view::npos) next <<= Number(Trimmed(text.substr(shift + 2))).value_or(0);
            } else if (const auto* same = Find(text)) {
                next = same->value;
            } else {
                throw FormatException("cannot read the value of " + std::string(member));
            }
        }
        // The value is stored before it is counted up, so "A, B = 5, C" gives 0, 5 and 6.
        _members.push_back({Trimmed(member.substr(0, equals)), static_cast<std::int32_t>(next++)});
    }
}

const EnumTable::Member* EnumTable::Find(std::string_view name) const
{
    for (const auto& member : _members) {
        if (member.name == name) return &member;
    }
    return nullptr;
}

const EnumTable::Member* EnumTable::Find(std::int32_t value) const
{
    // Where several members share a value, the one written first is found.
    for (const auto& member : _members) {
        if (member.value == value) return &member;
    }
    return nullptr;
}

std::optional<std::int32_t> ParseEnum(const EnumTable& names, std::string_view text)
{
    if (const auto* member = names.Find(text)) return member->value;
    const auto number = Number(text);
    // A number that changes when cut to 32 bits is refused: 4294967296 would become 0. One that
    // fits is accepted even if no member has it.
    if (number && *number == static_cast<std::int32_t>(*number)) return static_cast<std::int32_t>(*number);
    return std::nullopt;
}

}
