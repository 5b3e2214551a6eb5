#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/fields.h"

// JSON text into records and back, through their field lists.
//
// Keys are field names, enumerations are numbers (names are read too), dates are ISO text. An absent key leaves the
// constructor's default; so does null, but it empties lists, maps, pointers and what is optional. An unknown key is
// ignored. A record may also be given as a list of its fields in order: [0, 12.5].

namespace engine {

// A document of unknown shape.
class Json {
public:
    using List = std::vector<Json>;
    using Object = std::vector<std::pair<std::string, Json>>;  // in the order of the text

    Json() = default;
    template<std::same_as<bool> B>  // a pointer must not become true
    Json(B value) : _value(value)
    {
    }
    Json(std::int64_t value) : _value(value) {}
    Json(int value) : _value(std::int64_t{value}) {}
    Json(double value) : _value(value) {}
    explicit Json(std::string value) : _value(std::move(value)) {}
    explicit Json(const char* value) : _value(std::string(value)) {}
    Json(List value) : _value(std::move(value)) {}
    Json(Object value) : _value(std::move(value)) {}

    // Throws a FormatException that names the source and the place in it.
    static Json Parse(std::string_view text, std::string_view source = "json");
    std::string Text() const;  // compact

    bool IsNull() const { return std::holds_alternative<std::monostate>(_value); }
    bool IsString() const { return std::holds_alternative<std::string>(_value); }
    bool IsList() const { return std::holds_alternative<List>(_value); }
    bool IsObject() const { return std::holds_alternative<Object>(_value); }

    // What is of another kind reads as the fallback, a list or object as an empty one.
    bool AsBool(bool fallback = false) const;
    std::int64_t AsInt(std::int64_t fallback = 0) const;
    double AsNumber(double fallback = 0) const;
    const std::string& AsString() const;
    const List& Items() const;
    const Object& Members() const;

    const Json* Find(std::string_view key) const;
    const Json& operator[](std::string_view key) const;  // null if absent
    Json& Set(std::string key, Json value);              // makes an object of what isn't one

    using Value = std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Object>;
    const Value& Raw() const { return _value; }
    Value& Raw() { return _value; }

    static void Describe(Type& type);

private:
    Value _value;
};

// What was wrong in a text that was read all the same.
struct JsonProblem {
    std::string path;     // ".Data[3].Fire"
    std::string message;  // "expected an integer in range"
    int item = -1;        // in which element of the outermost list
};

// With `problems`, what doesn't fit is noted there and keeps its default; without, the first one throws a
// FormatException: "users.json:.History[1].Fire: expected an integer in range". Text that isn't JSON always throws.
void ReadJson(std::string_view text, std::string_view source, const Type& type, void* value,
              std::vector<JsonProblem>* problems = nullptr);
void ReadJson(const Json& json, std::string_view source, const Type& type, void* value,
              std::vector<JsonProblem>* problems = nullptr);
void WriteJson(std::string& out, const Type& type, const void* value);

template<class T> T FromJson(std::string_view text, std::string_view source = "json")
{
    T value{};
    ReadJson(text, source, TypeOf<T>(), &value);
    return value;
}

template<class T> T FromJson(const Json& json, std::string_view source = "json")
{
    T value{};
    ReadJson(json, source, TypeOf<T>(), &value);
    return value;
}

template<class T> std::string ToJson(const T& value)
{
    std::string text;
    WriteJson(text, TypeOf<T>(), &value);
    return text;
}

}
