/*
 * Reads and edits a document by its current kind, without throwing when the kind is another.
 * Absent members read as a shared null, so lookups chain: json["a"]["b"].AsInt(5) gives 5 if
 * either is absent.
 */
#include "engine/core/json.h"

#include <cmath>

namespace engine {

bool Json::AsBool(bool fallback) const
{
    const auto* flag = std::get_if<bool>(&_value);
    return flag ? *flag : fallback;
}

std::int64_t Json::AsInt(std::int64_t fallback) const
{
    if (const auto* number = std::get_if<std::int64_t>(&_value)) return *number;
    const auto* real = std::get_if<double>(&_value);
    // The bound stays below 2^63, beyond which the cast is undefined; NaN fails the comparison
    // too. The fraction is cut off: -2.7 gives -2.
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
    // Static, because a reference to it is returned.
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
    // A linear search; of repeated keys the first wins.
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
        // A replaced member keeps its place in the order.
        if (name == key) return old = std::move(value);
    }
    // Adding another member may move this one, so the returned reference is short-lived.
    return members.emplace_back(std::move(key), std::move(value)).second;
}

void Json::Describe(Type& type) { type.kind = Kind::Tree; }

}
