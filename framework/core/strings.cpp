#include "framework/core/strings.h"

#include "engine/core/encoding.h"

namespace Brindle {

namespace {

// Half of a character beyond the first 65536 can't move alone, so these stay as they are.
std::string Shift(std::string_view source, int distance)
{
    std::u16string units = ToUtf16(source);
    for (char16_t& unit : units) {
        if ((unit & 0xF800) != 0xD800) unit = static_cast<char16_t>(unit + distance);
    }
    return ToUtf8(units);
}

constexpr int FromNarrowToWide = 0xFEE0;

std::size_t CheckedLength(int length)
{
    if (length < 0) throw ArgumentException("引数'length'は0以上でなければなりません。");
    return static_cast<std::size_t>(length);
}

}

bool ToBool(std::string_view text)
{
    const std::string value = ToLower(Trim(text));
    if (value != "true" && value != "false")
        throw FormatException("\"" + std::string(text) + "\" is neither True nor False.");
    return value == "true";
}

char16_t ToChar(std::string_view text)
{
    const std::u16string units = ToUtf16(text);
    if (units.size() != 1) throw FormatException("\"" + std::string(text) + "\" is not exactly one character long.");
    return units[0];
}

Version ToVersion(std::string_view text)
{
    const auto parts = Split(text, ".");
    Version version;
    int* const numbers[] = {&version.Major, &version.Minor, &version.Build, &version.Revision};
    if (parts.size() < 2 || parts.size() > 4)
        throw FormatException("\"" + std::string(text) + "\" is not a valid version.");
    for (std::size_t i = 0; i < parts.size(); ++i) {
        *numbers[i] = ToInt(parts[i]);
        if (*numbers[i] < 0) throw FormatException("\"" + std::string(text) + "\" is not a valid version.");
    }
    return version;
}

std::string Version::ToString() const
{
    std::string text = std::to_string(Major) + "." + std::to_string(Minor);
    if (Build >= 0) text += "." + std::to_string(Build);
    if (Build >= 0 && Revision >= 0) text += "." + std::to_string(Revision);
    return text;
}

std::string SnakeToPascal(std::string_view source)
{
    std::string result;
    for (const auto& part : Split(source, "_", true)) result += ToUpper(part.substr(0, 1)) + part.substr(1);
    return result;
}

std::string Left(std::string_view source, int length) { return Utf16Part(source, 0, CheckedLength(length)); }

std::string Right(std::string_view source, int length)
{
    const std::size_t wanted = CheckedLength(length), whole = Utf16Length(source);
    return Utf16Part(source, whole > wanted ? whole - wanted : 0);
}

std::string Trimming(std::string_view source, int length)
{
    if (static_cast<std::int64_t>(Utf16Length(source)) <= length) return std::string(source);
    return Left(source, length - 1) + "…";
}

std::string ToWide(std::string_view source) { return Shift(source, FromNarrowToWide); }
std::string ToNarrow(std::string_view source) { return Shift(source, -FromNarrowToWide); }
bool HasWideChar(std::string_view source) { return Encode(source, "Shift_JIS").size() != Utf16Length(source); }

Bytes ToBytes(std::string_view source, const std::string& encoding) { return Encode(source, encoding); }
std::string BytesToString(ByteView bytes, const std::string& encoding) { return Decode(bytes, encoding); }
std::string BytesToBase64(ByteView bytes) { return engine::ToBase64(bytes); }
Bytes Base64ToBytes(std::string_view text) { return FromBase64(text); }
std::string ToBase64(std::string_view source, const std::string& encoding)
{
    return BytesToBase64(ToBytes(source, encoding));
}
std::string Base64ToString(std::string_view source, const std::string& encoding)
{
    return BytesToString(Base64ToBytes(source), encoding);
}

std::string ToUnit(std::uint64_t bytes, double unit)
{
    return FormatNumber(static_cast<double>(bytes) / unit, "#,0.00");
}

std::string& NewLine(std::string& builder) { return builder += '\n'; }

std::string& Repeat(std::string& builder, std::string_view text, int count)
{
    for (; count > 0; --count) builder += text;
    return builder;
}

std::string& RepeatWithNewLine(std::string& builder, std::string_view text, int count)
{
    for (; count > 0; --count) NewLine(builder += text);
    return builder;
}

std::string& RepeatLine(std::string& builder, std::string_view text, int count)
{
    return NewLine(Repeat(builder, text, count));
}

}
