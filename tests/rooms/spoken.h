/*
 * Turns messages into short text, so that a talk can be written down and read. A message gives its
 * type name and then its fields; lists, tables and values inside call Spoken again until plain
 * numbers and texts are left. The overload for Value is declared ahead of the rest because tables
 * and values hold each other.
 */
#pragma once

#include <string>
#include <type_traits>
#include <variant>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "engine/net/messages.h"

// What members and the room hub say to each other, as text: "MemberLeft 1 2".

std::string Spoken(const engine::net::Value& value);

// Empty text becomes two quotes, so that its field stays visible. Up to 60 bytes stand as they
// are; 61 give "61 letters". Bytes are counted, so a kana in UTF-8 counts three.
inline std::string Spoken(const std::string& text)
{
    return text.size() <= 60 ? text.empty() ? "\"\"" : text : std::to_string(text.size()) + " letters";
}
inline std::string Spoken(const engine::net::Key& key)
{
    return std::visit([](const auto& one) { return engine::Format("{0}", one); },
                      static_cast<const std::variant<std::int32_t, std::string>&>(key));
}
inline std::string Spoken(const engine::net::Table& table)
{
    std::string text;
    for (const auto& [key, value] : table) text += (text.empty() ? "" : ", ") + Spoken(key) + "=" + Spoken(value);
    return "{" + text + "}";
}

template<class T> std::string Spoken(const T& value)
{
    // Fields is called on a copy because value is const here and Fields need not be.
    if constexpr (requires(T copy) { copy.Fields(); }) {
        auto copy = value;
        return std::apply(
            [](const auto&... fields) {
                std::string text;
                ((text += (text.empty() ? "" : " ") + Spoken(fields)), ...);
                return text;
            },
            copy.Fields());
    } else if constexpr (std::is_enum_v<T>) {
        return std::to_string(static_cast<int>(value));
    } else if constexpr (std::is_same_v<T, bool>) {
        return value ? "yes" : "no";
    } else if constexpr (std::is_same_v<T, std::monostate>) {
        return "nothing";
    } else if constexpr (std::is_same_v<T, engine::Bytes>) {
        // This must stand before the branch for ranges, which would list the bytes one by one.
        return std::to_string(value.size()) + " bytes";
    } else if constexpr (requires { value.begin(); }) {
        std::string text;
        for (const auto& one : value) text += (text.empty() ? "" : " | ") + Spoken(one);
        return "[" + text + "]";
    } else {
        return engine::Format("{0}", value);
    }
}

inline std::string Spoken(const engine::net::Value& value)
{
    using Kinds =
        std::variant<std::monostate, bool, std::int32_t, float, std::string, engine::net::List, engine::net::Table>;
    return std::visit([](const auto& one) { return Spoken(one); }, static_cast<const Kinds&>(value));
}

template<class... Messages> std::string Spoken(const std::variant<Messages...>& message)
{
    return std::visit(
        [](const auto& one) {
            const auto name = engine::TypeName(typeid(one));
            // "engine::net::MemberLeft" becomes "MemberLeft". Without a colon rfind gives npos,
            // and adding one wraps to 0, which keeps the whole name.
            return name.substr(name.rfind(':') + 1) + " " + Spoken(one);
        },
        message);
}
