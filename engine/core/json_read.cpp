/*
 * Turns the events of nlohmann's SAX parser into filled records or a Json tree. Events limits the
 * depth and passes each event to a receiver: RecordReader for ReadJson, TreeReader for
 * Json::Parse; Replay feeds a RecordReader from a finished document. RecordReader keeps a stack of
 * open containers: a key picks the field, Next finds the place for the value that follows, Inside
 * enters optionals, and Fill or Start does the rest. Unwanted containers are counted through, and
 * postponed ones are collected in a TreeBuilder until whole.
 */
#include "engine/core/json.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/core/exception.h"
#include "engine/core/json_replay.h"

// One reader fills records directly from the parser's events. A document replays the same events, so that there is one
// set of rules. What can't be filled directly (records chosen by a "$type" that doesn't stand first) is kept as a
// document until it is whole.

namespace engine {

namespace {

// Receives events and builds a document.
class TreeBuilder {
public:
    // A scalar root is whole at once, a container when its end empties the stack. The flag tells a
    // finished document from one that hasn't begun.
    bool Whole() const { return _open.empty() && _begun; }
    // Leaves the builder marked as begun, so it must be replaced by a new one before it collects
    // another document.
    Json Take() { return std::move(_root); }

    void Key(std::string_view key) { _key = key; }
    void Scalar(Json value) { Put(std::move(value)); }
    void StartObject() { _open.push_back(Put(Json(Json::Object{}))); }
    void StartArray() { _open.push_back(Put(Json(Json::List{}))); }
    void End() { _open.pop_back(); }

private:
    // Stores a value in the innermost open container and returns its address there, which the
    // Start methods push as the new innermost one.
    Json* Put(Json value)
    {
        _begun = true;
        if (_open.empty()) return &(_root = std::move(value));
        auto& parent = _open.back()->Raw();
        if (auto* list = std::get_if<Json::List>(&parent)) return &list->emplace_back(std::move(value));
        // Members are appended without a search, so a repeated key is kept twice.
        return &std::get<Json::Object>(parent).emplace_back(std::move(_key), std::move(value)).second;
    }

    Json _root;
    std::vector<Json*> _open;  // a list grows only while its last element is closed, so these stay valid
    std::string _key;
    bool _begun = false;
};

class RecordReader {
public:
    // The reader keeps the view of the source and the pointers as they are: the name, the target
    // and the problem list must outlive it, and value must point to an object of the given type.
    RecordReader(std::string_view source, const Type& type, void* value, std::vector<JsonProblem>* problems,
                 std::string path = "", int item = -1)
        : _source(source), _root{&type, value}, _problems(problems), _path(std::move(path)), _item(item)
    {
        _open.reserve(16);
    }

    void Key(std::string_view key)
    {
        // The reader is either capturing, skipping or filling. Capturing and skipping exclude each
        // other, since each starts only from filling.
        if (_capture) {
            // The exchange uses up the flag, so that a later "$type" isn't taken for the leading
            // one. The key goes to the tree in either case, in case the kind can't be opened.
            _isKind = std::exchange(_isFirstKey, false) && key == "$type";
            return _tree.Key(key);
        }
        if (_skipped) return;
        auto& top = _open.back();
        top.key = key;
        // A map has no fields: its key stays text until the value arrives and NextOfMap converts
        // it.
        if (top.type->kind != Kind::Map) top.field = top.type->fields().Find(key, &top.hint);
    }

    void Null()
    {
        if (_capture) return Captured([&] { _tree.Scalar({}); });
        if (_skipped) return;
        // The place is taken even for null, so indices stay right. It is not entered through
        // Inside, which would create the optional value that null is meant to empty. Types without
        // a clear function keep what they hold.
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
                // A whole number also suits a floating field: 3 is stored as 3.0.
                if (type.kind == Kind::Float) return StoreReal(type, to, static_cast<double>(value));
                return StoreInteger(type, to, value);
            },
            value);
    }

    void HugeInteger(std::uint64_t value)  // beyond the signed ones
    {
        // A document holds signed integers only, so this one becomes a double and may lose its low
        // digits.
        if (_capture) return Captured([&] { _tree.Scalar(static_cast<double>(value)); });
        Fill(
            [&](const Type& type, void* to) {
                if (type.kind == Kind::Float) return StoreReal(type, to, static_cast<double>(value));
                // Of the integer types, only an unsigned one of eight bytes has room for values
                // from 2^63 on.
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
                // Lets 3.0 and 1e3 into integer fields but not 3.5. The bound is just under 2^53,
                // up to which a double holds every whole number exactly; NaN and infinity fail as
                // well.
                const bool whole = value == std::floor(value) && std::abs(value) < 9e15;
                return whole && StoreInteger(type, to, static_cast<std::int64_t>(value));
            },
            value);
    }

    void String(std::string_view value)
    {
        // The kind came first, so the record is opened at once and the capture dropped. If it
        // can't be opened, the text goes on into the tree, and Captured reports the unknown name
        // when the object ends.
        if (std::exchange(_isKind, false) && Open(_capture, value)) {
            _capture = {};
            return;
        }
        if (_capture) return Captured([&] { _tree.Scalar(Json(std::string(value))); });
        Fill(
            [&](const Type& type, void* to) {
                if (type.kind == Kind::String) {
                    static_cast<std::string*>(to)->assign(value);
                    return true;
                }
                if (type.kind == Kind::Text) return type.fromText(value, to);
                // Without a list of names an enumeration refuses text and takes numbers only.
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
        // Start pushed no frame for a skipped container, so its end lowers the count and leaves
        // the stack alone.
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
        // Raised before use, so the first element gets 0; -1 means that none has come yet.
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
        // Counted before anything can be refused, so that a message names the element at fault.
        if (top.array) ++top.index;
        if (top.type->kind == Kind::List) return {&top.type->element(), top.type->add(top.value)};
        if (top.type->kind == Kind::Map) return NextOfMap(top);
        if (top.array) {
            const auto& all = top.type->fields().All();
            // A record given as a list takes its fields by position: [0, 12.5] fills the first and
            // the second. Surplus values get no field and are dropped.
            top.field = top.index < static_cast<int>(all.size()) ? &all[top.index] : nullptr;
        }
        if (!top.field) return {};
        return {&top.field->type(), top.field->In(top.value)};
    }

    Slot NextOfMap(Frame& map)
    {
        const auto& key = map.type->key();
        if (key.kind == Kind::String) return {&map.type->element(), map.type->put(map.value, &map.key)};
        // Eight zeroed bytes, enough for an integer key of up to 64 bits; put reads the key from
        // their start.
        std::int64_t room = 0;
        const auto* names = key.kind == Kind::Enum ? key.names() : nullptr;
        std::int64_t number = 0;
        const auto [end, error] = std::from_chars(map.key.data(), map.key.data() + map.key.size(), number);
        // The whole key must be a number: "12a" yields 12 but stops before the end and is refused.
        const bool isNumber = error == std::errc() && end == map.key.data() + map.key.size();
        const auto member = names ? ParseEnum(*names, map.key) : std::nullopt;
        if (member) {
            std::memcpy(&room, &*member, 4);
        } else if (!isNumber || !StoreInteger(key, &room, number)) {
            Report("expected " + Wanted(key) + " as the key");
            // The empty slot makes the caller drop the value, or skip it if it is a container.
            return {};
        }
        return {&map.type->element(), map.type->put(map.value, &room)};
    }

    // The place inside an optional value, which exists from now on.
    static Slot Inside(Slot place)
    {
        // A loop, because an optional may hold another optional.
        while (place && place.type->kind == Kind::Optional) {
            place = {&place.type->element(), place.type->add(place.value)};
        }
        return place;
    }

    void Refuse(const Slot& place, const Type& wanted)
    {
        // Inside has already created the value, so the outermost optional is emptied again;
        // otherwise a refused value would leave it looking present.
        if (place.type->kind == Kind::Optional) place.type->clear(place.value);
        Report("expected " + Wanted(wanted));
    }

    void Start(bool array)
    {
        if (_capture) {
            // A container can't name a kind, so the wait for one ends here.
            _isKind = false;
            return array ? _tree.StartArray() : _tree.StartObject();
        }
        if (_skipped) {
            // Counts nested containers, so that skipping stops at the end of the outermost one:
            // for [[1], 2] the count goes 1, 2, 1, 0.
            ++_skipped;
            return;
        }
        // Both are kept: the slot is what gets filled, the place is what Refuse needs to empty an
        // optional.
        const auto place = Next();
        const auto slot = Inside(place);
        if (!slot) {
            _skipped = 1;
            return;
        }
        const auto kind = slot.type->kind;
        if (kind == Kind::Tree || (kind == Kind::Pointer && !array)) {
            _isFirstKey = kind == Kind::Pointer;
            if (_isFirstKey && Open(slot, "")) return;  // there is but one kind
            _capture = slot;
            _tree = {};
            // Goes to the tree directly, not through Captured, since a container that has just
            // opened can't be whole.
            return array ? _tree.StartArray() : _tree.StartObject();
        }
        // A record takes either form, a list only an array and a map only an object. A pointer
        // given an array ends up here and is refused.
        const bool fits = kind == Kind::Record || kind == (array ? Kind::List : Kind::Map);
        if (!fits) {
            Refuse(place, *slot.type);
            _skipped = 1;
            return;
        }
        // What the constructor put in is replaced, not extended: [1] read over a default of [7, 8]
        // gives [1].
        if (slot.type->clear) slot.type->clear(slot.value);
        _open.push_back({.type = slot.type, .value = slot.value, .array = array});
    }

    // Fills what a pointer leads to as it comes, since its kind is known. False if there is no such kind.
    bool Open(const Slot& pointer, std::string_view kind)
    {
        const Type* type = nullptr;
        void* made = pointer.type->make(pointer.value, kind, &type);
        // The matching End pops this frame as it would any other, so the caller needs no further
        // bookkeeping.
        if (made) _open.push_back({.type = type, .value = made, .array = false});
        return made != nullptr;
    }

    // Passes one event to the tree and, once that is whole, puts the document where it belongs: as
    // it is into a Json, or replayed into a newly made record.
    template<class Add> void Captured(Add add)
    {
        _isKind = false;
        add();
        if (!_tree.Whole()) return;
        // Emptied first, so that the reader is back to filling whichever way this method ends.
        const auto slot = std::exchange(_capture, {});
        const auto json = _tree.Take();
        if (slot.type->kind == Kind::Tree) {
            *static_cast<Json*>(slot.value) = json;
            return;
        }
        // An absent "$type" reads as an empty text here, so make still gets a name to judge.
        const auto& kind = json["$type"].AsString();
        const Type* type = nullptr;
        void* made = slot.type->make(slot.value, kind, &type);
        if (!made) return Report("Unknown type name '" + kind + "'");
        // The inner reader starts with an empty stack. The path and item given to it keep its
        // messages whole: ".Data[3]" from here and ".Fire" from there make ".Data[3].Fire".
        RecordReader inner(_source, *type, made, _problems, Path(), Item());
        Replay(json, inner);
    }

    // The store function writes the value if the type suits and returns false if not. A Json
    // target bypasses it and takes the raw value, whatever its kind.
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
        // One signed byte takes -128 to 127, an unsigned one 0 to 255. Types of 64 bits skip the
        // limits, because the shift would overflow, and a signed one holds any value given here.
        if (isSigned && bits < 64 &&
            (value < -(std::int64_t{1} << (bits - 1)) || value >= std::int64_t{1} << (bits - 1))) {
            return false;
        }
        if (!isSigned && (value < 0 || (bits < 64 && value >= std::int64_t{1} << bits))) return false;
        std::memcpy(to, &value, type.size);  // little-endian: the low bytes come first
        return true;
    }

    // Tells the types apart by size alone, so callers check for Kind::Float first.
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
        // Each open array adds its index and each open object its latest key: a record at "Data",
        // an array at 3 and a record at "Fire" give ".Data[3].Fire".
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
        // A number handed in by an outer reader wins, as that one knows the outermost list.
        if (_item >= 0) return _item;
        for (const auto& frame : _open) {
            if (frame.array) return frame.index;
        }
        return -1;
    }

    void Report(std::string message)
    {
        // Without a list of problems this ends the reading. With one it returns, so callers must
        // still drop or skip the value themselves.
        if (!_problems) throw FormatException(std::string(_source) + ":" + Path() + ": " + message);
        _problems->push_back({Path(), std::move(message), Item()});
    }

    std::string_view _source;
    Slot _root;
    std::vector<JsonProblem>* _problems;
    std::string _path;  // of the record inside a larger document
    int _item;

    std::vector<Frame> _open;
    int _skipped = 0;          // how deep we are in what nobody wants
    Slot _capture;             // takes the document that is being kept
    bool _isFirstKey = false;  // that comes next in it, and which may name
    bool _isKind = false;      // the kind, which comes next then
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

    // The names and signatures are those the library's SAX interface demands; true tells it to go
    // on.
    bool null() { return _to.Null(), true; }
    bool boolean(bool v) { return _to.Bool(v), true; }
    bool number_integer(std::int64_t v) { return _to.Integer(v), true; }
    bool number_unsigned(std::uint64_t v)
    {
        // The library reports numbers without a minus as unsigned, so even 5 comes this way. Those
        // up to 2^63 - 1 are passed on as ordinary integers.
        std::in_range<std::int64_t>(v) ? _to.Integer(static_cast<std::int64_t>(v)) : _to.HugeInteger(v);
        return true;
    }
    bool number_float(double v, const std::string&) { return _to.Real(v), true; }
    bool string(std::string& v) { return _to.String(v), true; }
    bool binary(nlohmann::json::binary_t&) { return false; }
    // The depth is checked before the receiver opens anything.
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
        // Keeps what lies between the bracketed prefix and "; last read". If that ending is
        // absent, the rest of the text is taken.
        throw FormatException(std::string(_source) + ": " +
                              std::string(text.substr(begin, text.find("; last read") - begin)));
    }

private:
    // What was read is destroyed by nested calls: a text from outside may not choose how many.
    void Deeper()
    {
        // 200 levels pass and the next one throws. Ends lower the count, so siblings don't add up:
        // [[], []] reaches 2.
        if (++_depth > 200) throw FormatException(std::string(_source) + ": nested too deeply");
    }

    Receiver& _to;
    std::string_view _source;
    int _depth = 0;
};

}

void ReadJson(std::string_view text, std::string_view source, const Type& type, void* value,
              std::vector<JsonProblem>* problems)
{
    RecordReader reader(source, type, value, problems);
    Events<RecordReader> events(reader, source);
    // The result is ignored because syntax errors leave as exceptions. Values are stored as they
    // are read, so the target may be partly filled by then.
    nlohmann::json::sax_parse(text.begin(), text.end(), &events);
}

void ReadJson(const Json& json, std::string_view source, const Type& type, void* value,
              std::vector<JsonProblem>* problems)
{
    RecordReader reader(source, type, value, problems);
    // No text is parsed here, so the depth limit in Events doesn't apply.
    Replay(json, reader);
}

Json Json::Parse(std::string_view text, std::string_view source)
{
    TreeReader reader;
    Events<TreeReader> events(reader, source);
    nlohmann::json::sax_parse(text.begin(), text.end(), &events);
    // Reached only after a complete document, since broken text throws before.
    return reader.Take();
}

}
