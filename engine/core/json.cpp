#include "engine/core/json.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/core/exception.h"
#include "engine/core/text.h"

// One reader fills records directly from the parser's events. A document replays the same events, so that there is one
// set of rules. What can't be filled directly (records chosen by "$type", which may stand last) is kept as a document
// until it is whole.

namespace engine {

namespace {

// Receives events and builds a document.
class TreeBuilder {
public:
    bool Whole() const { return _open.empty() && _begun; }
    Json Take() { return std::move(_root); }

    void Key(std::string_view key) { _key = key; }
    void Scalar(Json value) { Put(std::move(value)); }
    void StartObject() { _open.push_back(Put(Json(Json::Object{}))); }
    void StartArray() { _open.push_back(Put(Json(Json::List{}))); }
    void End() { _open.pop_back(); }

private:
    Json* Put(Json value)
    {
        _begun = true;
        if (_open.empty()) return &(_root = std::move(value));
        auto& parent = _open.back()->Raw();
        if (auto* list = std::get_if<Json::List>(&parent)) return &list->emplace_back(std::move(value));
        return &std::get<Json::Object>(parent).emplace_back(std::move(_key), std::move(value)).second;
    }

    Json _root;
    std::vector<Json*> _open;  // a list grows only while its last element is closed, so these stay valid
    std::string _key;
    bool _begun = false;
};

template<class Receiver> void Replay(const Json& json, Receiver& to)
{
    const auto& raw = json.Raw();
    if (const auto* object = std::get_if<Json::Object>(&raw)) {
        to.StartObject();
        for (const auto& [key, value] : *object) {
            to.Key(key);
            Replay(value, to);
        }
        to.End();
    } else if (const auto* list = std::get_if<Json::List>(&raw)) {
        to.StartArray();
        for (const auto& value : *list) Replay(value, to);
        to.End();
    } else if (const auto* number = std::get_if<std::int64_t>(&raw)) {
        to.Integer(*number);
    } else if (const auto* real = std::get_if<double>(&raw)) {
        to.Real(*real);
    } else if (const auto* text = std::get_if<std::string>(&raw)) {
        to.String(*text);
    } else if (const auto* flag = std::get_if<bool>(&raw)) {
        to.Bool(*flag);
    } else {
        to.Null();
    }
}

class RecordReader {
public:
    RecordReader(std::string_view source, const Type& type, void* value, std::vector<JsonProblem>* problems,
                 std::string path = "", int item = -1)
        : _source(source), _root{&type, value}, _problems(problems), _path(std::move(path)), _item(item)
    {
        _open.reserve(16);
    }

    void Key(std::string_view key)
    {
        if (_capture) return _tree.Key(key);
        if (_skipped) return;
        auto& top = _open.back();
        top.key = key;
        if (top.type->kind != Kind::Map) top.field = top.type->fields().Find(key, &top.hint);
    }

    void Null()
    {
        if (_capture) return Captured([&] { _tree.Scalar({}); });
        if (_skipped) return;
        if (const auto slot = Next(); slot && slot.type->clear) slot.type->clear(slot.value);
    }

    void Bool(bool value)
    {
        if (_capture) return Captured([&] { _tree.Scalar(value); });
        Fill(
            [&](const Type& type, void* to) {
                if (type.kind != Kind::Bool) return false;
                *static_cast<bool*>(to) = value;
                return true;
            },
            value);
    }

    void Integer(std::int64_t value)
    {
        if (_capture) return Captured([&] { _tree.Scalar(value); });
        Fill(
            [&](const Type& type, void* to) {
                if (type.kind == Kind::Float) return StoreReal(type, to, static_cast<double>(value));
                return StoreInteger(type, to, value);
            },
            value);
    }

    void HugeInteger(std::uint64_t value)  // beyond the signed ones
    {
        if (_capture) return Captured([&] { _tree.Scalar(static_cast<double>(value)); });
        Fill(
            [&](const Type& type, void* to) {
                if (type.kind == Kind::Float) return StoreReal(type, to, static_cast<double>(value));
                if (type.kind != Kind::Int || type.isSigned || type.size != 8) return false;
                std::memcpy(to, &value, 8);
                return true;
            },
            static_cast<double>(value));
    }

    void Real(double value)
    {
        if (_capture) return Captured([&] { _tree.Scalar(value); });
        Fill(
            [&](const Type& type, void* to) {
                if (type.kind == Kind::Float) return StoreReal(type, to, value);
                const bool whole = value == std::floor(value) && std::abs(value) < 9e15;
                return whole && StoreInteger(type, to, static_cast<std::int64_t>(value));
            },
            value);
    }

    void String(std::string_view value)
    {
        if (_capture) return Captured([&] { _tree.Scalar(Json(std::string(value))); });
        Fill(
            [&](const Type& type, void* to) {
                if (type.kind == Kind::String) {
                    static_cast<std::string*>(to)->assign(value);
                    return true;
                }
                if (type.kind == Kind::Text) return type.fromText(value, to);
                const auto* names = type.kind == Kind::Enum ? type.names() : nullptr;
                const auto member = names ? ParseEnum(*names, value) : std::nullopt;
                if (member) std::memcpy(to, &*member, 4);
                return member.has_value();
            },
            value);
    }

    void StartObject() { Start(false); }
    void StartArray() { Start(true); }

    void End()
    {
        if (_capture) return Captured([&] { _tree.End(); });
        if (_skipped) {
            --_skipped;
            return;
        }
        _open.pop_back();
    }

private:
    struct Slot {
        const Type* type = nullptr;  // none: nobody wants the value
        void* value = nullptr;
        explicit operator bool() const { return type != nullptr; }
    };
    struct Frame {
        const Type* type;
        void* value;
        bool array;
        int index = -1;
        std::size_t hint = 0;
        const Field* field = nullptr;
        std::string key{};
    };

    // Where the value that comes now belongs.
    Slot Next()
    {
        if (_open.empty()) return _root;
        auto& top = _open.back();
        if (top.array) ++top.index;
        if (top.type->kind == Kind::List) return {&top.type->element(), top.type->add(top.value)};
        if (top.type->kind == Kind::Map) return NextOfMap(top);
        if (top.array) {
            const auto& all = top.type->fields().All();
            top.field = top.index < static_cast<int>(all.size()) ? &all[top.index] : nullptr;
        }
        if (!top.field) return {};
        return {&top.field->type(), top.field->In(top.value)};
    }

    Slot NextOfMap(Frame& map)
    {
        const auto& key = map.type->key();
        if (key.kind == Kind::String) return {&map.type->element(), map.type->put(map.value, &map.key)};
        std::int64_t room = 0;
        const auto* names = key.kind == Kind::Enum ? key.names() : nullptr;
        std::int64_t number = 0;
        const auto [end, error] = std::from_chars(map.key.data(), map.key.data() + map.key.size(), number);
        const bool isNumber = error == std::errc() && end == map.key.data() + map.key.size();
        const auto member = names ? ParseEnum(*names, map.key) : std::nullopt;
        if (member) {
            std::memcpy(&room, &*member, 4);
        } else if (!isNumber || !StoreInteger(key, &room, number)) {
            Report("expected " + Wanted(key) + " as the key");
            return {};
        }
        return {&map.type->element(), map.type->put(map.value, &room)};
    }

    // The place inside an optional value, which exists from now on.
    static Slot Inside(Slot place)
    {
        while (place && place.type->kind == Kind::Optional) {
            place = {&place.type->element(), place.type->add(place.value)};
        }
        return place;
    }

    void Refuse(const Slot& place, const Type& wanted)
    {
        if (place.type->kind == Kind::Optional) place.type->clear(place.value);
        Report("expected " + Wanted(wanted));
    }

    void Start(bool array)
    {
        if (_capture) return array ? _tree.StartArray() : _tree.StartObject();
        if (_skipped) {
            ++_skipped;
            return;
        }
        const auto place = Next();
        const auto slot = Inside(place);
        if (!slot) {
            _skipped = 1;
            return;
        }
        const auto kind = slot.type->kind;
        if (kind == Kind::Tree || (kind == Kind::Pointer && !array)) {
            _capture = slot;
            _tree = {};
            return array ? _tree.StartArray() : _tree.StartObject();
        }
        const bool fits = kind == Kind::Record || kind == (array ? Kind::List : Kind::Map);
        if (!fits) {
            Refuse(place, *slot.type);
            _skipped = 1;
            return;
        }
        if (slot.type->clear) slot.type->clear(slot.value);
        _open.push_back({.type = slot.type, .value = slot.value, .array = array});
    }

    template<class Add> void Captured(Add add)
    {
        add();
        if (!_tree.Whole()) return;
        const auto slot = std::exchange(_capture, {});
        const auto json = _tree.Take();
        if (slot.type->kind == Kind::Tree) {
            *static_cast<Json*>(slot.value) = json;
            return;
        }
        const auto& kind = json["$type"].AsString();
        const Type* type = nullptr;
        void* made = slot.type->make(slot.value, kind, &type);
        if (!made) return Report("Unknown type name '" + kind + "'");
        RecordReader inner(_source, *type, made, _problems, Path(), Item());
        Replay(json, inner);
    }

    template<class Store, class Raw> void Fill(Store store, const Raw& raw)
    {
        if (_skipped) return;
        const auto place = Next();
        const auto slot = Inside(place);
        if (!slot) return;
        if (slot.type->kind == Kind::Tree) {
            if constexpr (std::is_same_v<Raw, std::string_view>) {
                *static_cast<Json*>(slot.value) = Json(std::string(raw));
            } else {
                *static_cast<Json*>(slot.value) = Json(raw);
            }
            return;
        }
        if (!store(*slot.type, slot.value)) Refuse(place, *slot.type);
    }

    static bool StoreInteger(const Type& type, void* to, std::int64_t value)
    {
        if (type.kind != Kind::Int && type.kind != Kind::Enum) return false;
        const bool isSigned = type.isSigned || type.kind == Kind::Enum;
        const int bits = static_cast<int>(type.size) * 8;
        if (isSigned && bits < 64 &&
            (value < -(std::int64_t{1} << (bits - 1)) || value >= std::int64_t{1} << (bits - 1))) {
            return false;
        }
        if (!isSigned && (value < 0 || (bits < 64 && value >= std::int64_t{1} << bits))) return false;
        std::memcpy(to, &value, type.size);  // little-endian: the low bytes come first
        return true;
    }

    static bool StoreReal(const Type& type, void* to, double value)
    {
        if (type.size == sizeof(float)) {
            *static_cast<float*>(to) = static_cast<float>(value);
        } else {
            *static_cast<double*>(to) = value;
        }
        return true;
    }

    static std::string Wanted(const Type& type)
    {
        switch (type.kind) {
            case Kind::Bool:
                return "true or false";
            case Kind::Int:
                return "an integer in range";
            case Kind::Float:
                return "a number";
            case Kind::String:
                return "a text";
            case Kind::Enum:
                return "a member of " + TypeName(*type.info);
            case Kind::List:
                return "a list";
            case Kind::Map:
                return "an object";
            default:
                return "a " + TypeName(*type.info);
        }
    }

    std::string Path() const
    {
        std::string path = _path;
        for (const auto& frame : _open) {
            if (frame.array) {
                if (frame.index >= 0) path += "[" + std::to_string(frame.index) + "]";
            } else {
                path += "." + frame.key;
            }
        }
        return path;
    }

    int Item() const
    {
        if (_item >= 0) return _item;
        for (const auto& frame : _open) {
            if (frame.array) return frame.index;
        }
        return -1;
    }

    void Report(std::string message)
    {
        if (!_problems) throw FormatException(std::string(_source) + ":" + Path() + ": " + message);
        _problems->push_back({Path(), std::move(message), Item()});
    }

    std::string_view _source;
    Slot _root;
    std::vector<JsonProblem>* _problems;
    std::string _path;  // of the record inside a larger document
    int _item;

    std::vector<Frame> _open;
    int _skipped = 0;  // how deep we are in what nobody wants
    Slot _capture;     // takes the document that is being kept
    TreeBuilder _tree;
};

// The document's own receiver of the same events.
struct TreeReader : TreeBuilder {
    void Null() { Scalar({}); }
    void Bool(bool value) { Scalar(value); }
    void Integer(std::int64_t value) { Scalar(value); }
    void HugeInteger(std::uint64_t value) { Scalar(static_cast<double>(value)); }
    void Real(double value) { Scalar(value); }
    void String(std::string_view value) { Scalar(Json(std::string(value))); }
};

// Hands the library's events on.
template<class Receiver> class Events {
public:
    Events(Receiver& to, std::string_view source) : _to(to), _source(source) {}

    bool null() { return _to.Null(), true; }
    bool boolean(bool v) { return _to.Bool(v), true; }
    bool number_integer(std::int64_t v) { return _to.Integer(v), true; }
    bool number_unsigned(std::uint64_t v)
    {
        std::in_range<std::int64_t>(v) ? _to.Integer(static_cast<std::int64_t>(v)) : _to.HugeInteger(v);
        return true;
    }
    bool number_float(double v, const std::string&) { return _to.Real(v), true; }
    bool string(std::string& v) { return _to.String(v), true; }
    bool binary(nlohmann::json::binary_t&) { return false; }
    bool start_object(std::size_t) { return Deeper(), _to.StartObject(), true; }
    bool key(std::string& v) { return _to.Key(v), true; }
    bool end_object() { return --_depth, _to.End(), true; }
    bool start_array(std::size_t) { return Deeper(), _to.StartArray(), true; }
    bool end_array() { return --_depth, _to.End(), true; }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& error)
    {
        // "[json.exception.parse_error.101] parse error at line 1, column 2: ...; last read: '"abc'". What was read may
        // be a secret, and this text ends in a log.
        const std::string_view text = error.what();
        const auto begin = text.find("] ") + 2;
        throw FormatException(std::string(_source) + ": " +
                              std::string(text.substr(begin, text.find("; last read") - begin)));
    }

private:
    // What was read is destroyed by nested calls: a text from outside may not choose how many.
    void Deeper()
    {
        if (++_depth > 200) throw FormatException(std::string(_source) + ": nested too deeply");
    }

    Receiver& _to;
    std::string_view _source;
    int _depth = 0;
};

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
    char room[32];
    const auto [end, error] = std::to_chars(room, room + sizeof room, value);
    out.append(room, end);
}

std::int64_t ReadInteger(const Type& type, const void* value)
{
    const auto read = [&]<class N>(N) { return static_cast<std::int64_t>(*static_cast<const N*>(value)); };
    switch (type.size) {
        case 1:
            return type.isSigned ? read(std::int8_t{}) : read(std::uint8_t{});
        case 2:
            return type.isSigned ? read(std::int16_t{}) : read(std::uint16_t{});
        case 4:
            return type.isSigned || type.kind == Kind::Enum ? read(std::int32_t{}) : read(std::uint32_t{});
        default:
            return read(std::int64_t{});
    }
}

void WriteInteger(std::string& out, const Type& type, const void* value)
{
    if (type.size == 8 && !type.isSigned) return WriteNumber(out, *static_cast<const std::uint64_t*>(value));
    WriteNumber(out, ReadInteger(type, value));
}

void WriteFields(std::string& out, const FieldTable& fields, const void* value, std::string_view kind)
{
    out += '{';
    if (!kind.empty()) {
        out += "\"$type\":";
        WriteText(out, kind);
    }
    for (const auto& field : fields.All()) {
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
        void End() { out += closing.back(), closing.pop_back(), first = false; }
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
            type.each(value, &context, [](void* c, const void* key, const void* element) {
                auto& [out, type] = *static_cast<Context*>(c);
                if (out.back() != '{') out += ',';
                if (type.key().kind == Kind::String) {
                    WriteText(out, *static_cast<const std::string*>(key));
                } else {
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

void ReadJson(std::string_view text, std::string_view source, const Type& type, void* value,
              std::vector<JsonProblem>* problems)
{
    RecordReader reader(source, type, value, problems);
    Events<RecordReader> events(reader, source);
    nlohmann::json::sax_parse(text.begin(), text.end(), &events);
}

void ReadJson(const Json& json, std::string_view source, const Type& type, void* value,
              std::vector<JsonProblem>* problems)
{
    RecordReader reader(source, type, value, problems);
    Replay(json, reader);
}

Json Json::Parse(std::string_view text, std::string_view source)
{
    TreeReader reader;
    Events<TreeReader> events(reader, source);
    nlohmann::json::sax_parse(text.begin(), text.end(), &events);
    return reader.Take();
}

std::string Json::Text() const
{
    std::string text;
    WriteTree(text, *this);
    return text;
}

bool Json::AsBool(bool fallback) const
{
    const auto* flag = std::get_if<bool>(&_value);
    return flag ? *flag : fallback;
}

std::int64_t Json::AsInt(std::int64_t fallback) const
{
    if (const auto* number = std::get_if<std::int64_t>(&_value)) return *number;
    const auto* real = std::get_if<double>(&_value);
    return real && std::abs(*real) < 9e18 ? static_cast<std::int64_t>(*real) : fallback;
}

double Json::AsNumber(double fallback) const
{
    if (const auto* number = std::get_if<std::int64_t>(&_value)) return static_cast<double>(*number);
    const auto* real = std::get_if<double>(&_value);
    return real ? *real : fallback;
}

const std::string& Json::AsString() const
{
    static const std::string none;
    const auto* text = std::get_if<std::string>(&_value);
    return text ? *text : none;
}

const Json::List& Json::Items() const
{
    static const List none;
    const auto* list = std::get_if<List>(&_value);
    return list ? *list : none;
}

const Json::Object& Json::Members() const
{
    static const Object none;
    const auto* object = std::get_if<Object>(&_value);
    return object ? *object : none;
}

const Json* Json::Find(std::string_view key) const
{
    for (const auto& [name, value] : Members()) {
        if (name == key) return &value;
    }
    return nullptr;
}

const Json& Json::operator[](std::string_view key) const
{
    static const Json null;
    const auto* found = Find(key);
    return found ? *found : null;
}

Json& Json::Set(std::string key, Json value)
{
    if (!IsObject()) _value = Object{};
    auto& members = std::get<Object>(_value);
    for (auto& [name, old] : members) {
        if (name == key) return old = std::move(value);
    }
    return members.emplace_back(std::move(key), std::move(value)).second;
}

void Json::Describe(Type& type) { type.kind = Kind::Tree; }

}
