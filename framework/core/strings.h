#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "engine/core/bytes.h"
#include "engine/core/date_time.h"
#include "engine/core/exception.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "framework/core/exceptions.h"
#include "framework/core/version.h"
#include "framework/names.h"

namespace Brindle {

// ---- Text that stands for a value. What isn't one throws FormatException or OverflowException. ----

bool ToBool(std::string_view text);      // True or False, in any case
char16_t ToChar(std::string_view text);  // exactly one UTF-16 unit
inline std::uint8_t ToByte(std::string_view text) { return ParseNumber<std::uint8_t>(text); }
inline std::int8_t ToSByte(std::string_view text) { return ParseNumber<std::int8_t>(text); }
inline std::int16_t ToShort(std::string_view text) { return ParseNumber<std::int16_t>(text); }
inline std::uint16_t ToUShort(std::string_view text) { return ParseNumber<std::uint16_t>(text); }
inline std::int32_t ToInt(std::string_view text) { return ParseNumber<std::int32_t>(text); }
inline std::uint32_t ToUInt(std::string_view text) { return ParseNumber<std::uint32_t>(text); }
inline std::int64_t ToLong(std::string_view text) { return ParseNumber<std::int64_t>(text); }
inline std::uint64_t ToULong(std::string_view text) { return ParseNumber<std::uint64_t>(text); }
inline float ToFloat(std::string_view text) { return ParseNumber<float>(text); }
inline double ToDouble(std::string_view text) { return ParseNumber<double>(text); }
inline DateTime ToDateTime(std::string_view text) { return DateTime::Parse(text); }

template<class E> E ToEnum(std::string_view text)  // a member's name or a number
{
    const auto value = ParseEnum(NamesOf(Tag<E>{}), text);
    if (!value) throw FormatException("\"" + std::string(text) + "\" is no " + SimpleName(typeid(E)) + ".");
    return static_cast<E>(*value);
}

template<class T> T To(std::string_view text)
{
    if constexpr (std::is_same_v<T, bool>) {
        return ToBool(text);
    } else if constexpr (std::is_same_v<T, char16_t>) {
        return ToChar(text);
    } else if constexpr (std::is_arithmetic_v<T>) {
        return ParseNumber<T>(text);
    } else if constexpr (std::is_same_v<T, Version>) {
        return ToVersion(text);
    } else if constexpr (std::is_same_v<T, DateTime>) {
        return ToDateTime(text);
    } else {
        throw NotSupportedException("Not supporeted. type: $" + SimpleName(typeid(T)));
    }
}

// ---- Parts and forms of a text. Lengths count UTF-16 units; no character is cut in half. ----

std::string SnakeToPascal(std::string_view source);  // user_name_id becomes UserNameId
std::string Left(std::string_view source, int length);
std::string Right(std::string_view source, int length);
std::string Trimming(std::string_view source, int length);  // what is longer ends in …
std::string ToWide(std::string_view source);                // A becomes Ａ
std::string ToNarrow(std::string_view source);
bool HasWideChar(std::string_view source);

// ---- Bytes and text in an encoding by name ----

Bytes ToBytes(std::string_view source, const std::string& encoding);
std::string BytesToString(ByteView bytes, const std::string& encoding);
std::string BytesToBase64(ByteView bytes);
Bytes Base64ToBytes(std::string_view text);
std::string ToBase64(std::string_view source, const std::string& encoding);
std::string Base64ToString(std::string_view source, const std::string& encoding);

// ---- Sizes: "1,024.00" ----

std::string ToUnit(std::uint64_t bytes, double unit);
inline std::string ToKB(std::uint64_t bytes) { return ToUnit(bytes, 1024.0); }
inline std::string ToMB(std::uint64_t bytes) { return ToUnit(bytes, 1048576.0); }
inline std::string ToGB(std::uint64_t bytes) { return ToUnit(bytes, 1073741824.0); }
inline std::string ToTB(std::uint64_t bytes) { return ToUnit(bytes, 1099511627776.0); }

// ---- Text that grows ----

std::string& NewLine(std::string& builder);
std::string& Repeat(std::string& builder, std::string_view text, int count);
std::string& RepeatWithNewLine(std::string& builder, std::string_view text, int count);  // a line break after each
std::string& RepeatLine(std::string& builder, std::string_view text, int count);         // one at the end

}
