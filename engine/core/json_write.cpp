/*
 * Appends typed values as compact JSON to a string that the caller owns. WriteJson chooses the
 * form by the kind in the Type and calls itself for elements, fields and map values, while a Json
 * tree goes through Replay into a small writer. Both ways meet in WriteText and WriteNumber.
 * Records and maps look at the last character written to decide on a comma, so nothing may come
 * between the opening brace and the first member.
 */
#include <charconv>
#include <cmath>

#include "engine/core/json.h"
#include "engine/core/json_replay.h"
#include "engine/core/text.h"

namespace engine {

namespace {

// NextCharacter moves the place onward, and a piece is copied only when something needs an escape.
// For a"b the quote is found at 1: "a" goes out, the next piece starts at 2, the escaped quote
// follows, and the last append adds "b".
void WriteText(std::string& out, std::string_view text)
{
    static constexpr char hex[] = "0123456789abcdef";
    out += '"';
    std::size_t from = 0;  // what can stay as it is goes in one piece
    for (std::size_t at = 0; at < text.size();) {
        const auto before = at;
        const auto c = NextCharacter(text, at);
        if (c >= 0x20 && c != '"' && c != '\\' && c != 0xFFFD) continue;
        out += text.substr(from, before - from);
        from = at;
        switch (c) {
            case 0xFFFD:  // a damaged character would make the whole text unreadable
                out += "\uFFFD";
                break;
            case '"':
                out += "\\\"";
                break;
            case '\\':
                out += "\\\\";
                break;
            case '\n':
                out += "\\n";
                break;
            case '\r':
                out += "\\r";
                break;
            case '\t':
                out += "\\t";
                break;
            default:
                // Only what is below 0x20 comes here, so two digits after the zeros are enough:
                // 0x1F gives 1 and f.
                out += "\\u00";
                out += hex[c >> 4];
                out += hex[c & 15];
        }
    }
    out += text.substr(from);
    out += '"';
}

template<class N> void WriteNumber(std::string& out, N value)
{
    if constexpr (std::is_floating_point_v<N>) {
        if (!std::isfinite(value)) {  // JSON has no word for these
            out += "null";
            return;
        }
    }
    // Without a precision to_chars writes the shortest text that reads back as the same value. The
    // longest double takes 24 characters and the longest 64-bit integer 20, so 32 are enough.
    char room[32];
    const auto [end, error] = std::to_chars(room, room + sizeof room, value);
    out.append(room, end);
}

std::int64_t ReadInteger(const Type& type, const void* value)
{
    // The argument only carries the type to read; its value is not used.
    const auto read = [&]<class N>(N) { return static_cast<std::int64_t>(*static_cast<const N*>(value)); };
    switch (type.size) {
        case 1:
            return type.isSigned ? read(std::int8_t{}) : read(std::uint8_t{});
        case 2:
            return type.isSigned ? read(std::int16_t{}) : read(std::uint16_t{});
        case 4:
            // An enum of four bytes is read as signed whatever its flag says, so that -1 does not
            // become 4294967295. Smaller ones go by the flag alone.
            return type.isSigned || type.kind == Kind::Enum ? read(std::int32_t{}) : read(std::uint32_t{});
        default:
            return read(std::int64_t{});
    }
}

void WriteInteger(std::string& out, const Type& type, const void* value)
{
    // The upper half of this range does not fit into the signed result of ReadInteger: the largest
    // value would come out as -1.
    if (type.size == 8 && !type.isSigned) return WriteNumber(out, *static_cast<const std::uint64_t*>(value));
    WriteNumber(out, ReadInteger(type, value));
}

void WriteFields(std::string& out, const FieldTable& fields, const void* value, std::string_view kind)
{
    out += '{';
    // Only the target of a pointer brings a kind; plain records pass an empty one and get no
    // "$type".
    if (!kind.empty()) {
        out += "\"$type\":";
        WriteText(out, kind);
    }
    for (const auto& field : fields.All()) {
        // No finished value ends in an opening brace, since even a text that holds one ends in its
        // quote. So this tells the first member from the others without a counter.
        if (out.back() != '{') out += ',';
        WriteText(out, field.name);
        out += ':';
        WriteJson(out, field.type(), field.In(value));
    }
    out += '}';
}

void WriteTree(std::string& out, const Json& json)
{
    struct Writer {
        std::string& out;
        // True where no comma may stand: at the start, after an opening bracket and after a key.
        bool first = true;
        void Comma()
        {
            if (!std::exchange(first, false)) out += ',';
        }
        void Key(std::string_view key) { Comma(), WriteText(out, key), out += ':', first = true; }
        void Null() { Comma(), out += "null"; }
        void Bool(bool v) { Comma(), out += v ? "true" : "false"; }
        void Integer(std::int64_t v) { Comma(), WriteNumber(out, v); }
        void Real(double v) { Comma(), WriteNumber(out, v); }
        void String(std::string_view v) { Comma(), WriteText(out, v); }
        void StartObject() { Comma(), out += '{', closing.push_back('}'), first = true; }
        void StartArray() { Comma(), out += '[', closing.push_back(']'), first = true; }
        // An empty container leaves first true; without the reset [[],1] would lose its comma.
        void End() { out += closing.back(), closing.pop_back(), first = false; }
        // The brackets still open, innermost last, because End does not say what it closes.
        std::string closing{};
    } writer{out};
    Replay(json, writer);
}

}

void WriteJson(std::string& out, const Type& type, const void* value)
{
    switch (type.kind) {
        case Kind::Bool:
            out += *static_cast<const bool*>(value) ? "true" : "false";
            break;
        case Kind::Int:
        case Kind::Enum:
            WriteInteger(out, type, value);
            break;
        case Kind::Float:
            if (type.size == sizeof(float)) {
                // Read at its own width, so that 0.1f gives 0.1 and not the longer digits of the
                // same value as a double.
                WriteNumber(out, *static_cast<const float*>(value));
            } else {
                WriteNumber(out, *static_cast<const double*>(value));
            }
            break;
        case Kind::String:
            WriteText(out, *static_cast<const std::string*>(value));
            break;
        case Kind::Text:
            WriteText(out, type.toText(value));
            break;
        case Kind::Record:
            WriteFields(out, type.fields(), value, {});
            break;
        case Kind::List:
            out += '[';
            for (std::size_t i = 0, n = type.count(value); i < n; ++i) {
                if (i) out += ',';
                WriteJson(out, type.element(), type.at(const_cast<void*>(value), i));
            }
            out += ']';
            break;
        case Kind::Map: {
            struct Context {
                std::string& out;
                const Type& type;
            } context{out, type};
            out += '{';
            // The function captures nothing; the output and the type reach it through the context
            // pointer.
            type.each(value, &context, [](void* c, const void* key, const void* element) {
                auto& [out, type] = *static_cast<Context*>(c);
                if (out.back() != '{') out += ',';
                if (type.key().kind == Kind::String) {
                    WriteText(out, *static_cast<const std::string*>(key));
                } else {
                    // JSON allows only strings as keys, so the number 5 becomes "5".
                    out += '"';
                    WriteInteger(out, type.key(), key);
                    out += '"';
                }
                out += ':';
                WriteJson(out, type.element(), element);
            });
            out += '}';
            break;
        }
        case Kind::Optional:
            // An empty optional and one that holds an empty optional both come out as null.
            if (type.count(value)) {
                WriteJson(out, type.element(), type.at(const_cast<void*>(value), 0));
            } else {
                out += "null";
            }
            break;
        case Kind::Pointer: {
            std::string_view kind;
            const Type* actual = nullptr;
            if (const void* target = type.target(value, &kind, &actual)) {
                // The fields are those of the actual type that target reports, not those of the
                // type that the pointer declares.
                WriteFields(out, actual->fields(), target, kind);
            } else {
                out += "null";
            }
            break;
        }
        case Kind::Reference:
            out += "null";
            break;  // only meaningful inside a running scene
        case Kind::Tree:
            WriteTree(out, *static_cast<const Json*>(value));
            break;
    }
}

std::string Json::Text() const
{
    std::string text;
    WriteTree(text, *this);
    return text;
}

}
