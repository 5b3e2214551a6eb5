#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Text is UTF-8 and is compared byte by byte. Formats and parsers know one culture: 1,234.5.
namespace engine {

// What can fill a hole of a format. It refers to the value, so it lives no longer than the call.
class FormatArgument {
public:
    template<class T> FormatArgument(const T& value)
    {
        if constexpr (std::is_same_v<T, bool>) {
            Set(std::string_view(value ? "True" : "False"));
        } else if constexpr (std::is_same_v<T, char>) {
            Set(std::string_view(&value, 1));
        } else if constexpr (std::signed_integral<T>) {
            _kind = Kind::Signed;
            _signed = value;
        } else if constexpr (std::unsigned_integral<T>) {
            _kind = Kind::Unsigned;
            _unsigned = value;
        } else if constexpr (std::is_same_v<T, float>) {
            _kind = Kind::Float;
            _double = value;
        } else if constexpr (std::is_floating_point_v<T>) {
            _kind = Kind::Double;
            _double = value;
        } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
            Set(value);
        } else {
            // Dates, spans and whatever else tells its text by a format.
            _kind = Kind::Object;
            _object = {&value, [](const void* object, std::string_view format) {
                           return std::string(static_cast<const T*>(object)->ToString(format));
                       }};
        }
    }

    void AppendTo(std::string& text, std::string_view format) const;

private:
    enum class Kind : std::uint8_t { Text, Signed, Unsigned, Float, Double, Object };
    struct Object {
        const void* value;
        std::string (*toString)(const void*, std::string_view);
    };
    void Set(std::string_view text) { _kind = Kind::Text, _text = text; }

    Kind _kind = Kind::Text;
    union {
        std::string_view _text;
        std::int64_t _signed;
        std::uint64_t _unsigned;
        double _double;
        Object _object;
    };
};

std::string FormatList(std::string_view format, const FormatArgument* arguments, std::size_t count);

// Fills "{0}", "{1,4}" (right-aligned, -4 left-aligned) and "{0:N0}"; "{{" stands for a brace. Numbers know N, F, D
// with digits behind them and patterns of 0 # , . with text around. A format that asks for a missing argument or is
// damaged throws FormatException.
template<class... A> std::string Format(std::string_view format, const A&... arguments)
{
    if constexpr (sizeof...(A) == 0) {
        return FormatList(format, nullptr, 0);
    } else {
        const FormatArgument list[] = {arguments...};
        return FormatList(format, list, sizeof...(A));
    }
}

// One value alone: FormatNumber(1234.5, "#,0.00").
inline std::string FormatNumber(const FormatArgument& value, std::string_view format = {})
{
    std::string text;
    value.AppendTo(text, format);
    return text;
}

// The whole text as a number; blanks around it are ignored. Throws FormatException or OverflowException.
// For all whole numbers of 8 to 64 bits, float and double.
template<class T> T ParseNumber(std::string_view text);
template<class T> bool TryParseNumber(std::string_view text, T& result);  // leaves the result alone when it fails

std::vector<std::string> Split(std::string_view text, std::string_view separator, bool dropEmpty = false);
std::string Join(std::string_view separator, const std::vector<std::string>& parts);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
std::string Trim(std::string_view text);     // also full-width blanks
bool IsBlank(std::string_view text);         // empty or blanks alone
std::string ToUpper(std::string_view text);  // ASCII letters only, as identifiers have them
std::string ToLower(std::string_view text);

// Lengths and positions count UTF-16 units, as limits in tables and on the server do.
std::size_t Utf16Length(std::string_view text);
std::string Utf16Part(std::string_view text, std::size_t start,
                      std::size_t length = SIZE_MAX);  // never half a character

// What is damaged becomes U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
void AppendUtf8(std::string& text, char32_t character);
char32_t NextCharacter(std::string_view text, std::size_t& position);  // moves the position behind it

// For whoever reads a pattern letter by letter: copies what stands for itself there, which is 'quoted', "quoted",
// behind a backslash or one plain character, and moves the position behind it.
void AppendLiteral(std::string& text, std::string_view pattern, std::size_t& position);

}
