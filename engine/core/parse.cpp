/*
 * Reads a whole text as one number with std::from_chars, which knows no locale. Read does the work
 * and returns an error code; TryParseNumber makes false of it, ParseNumber an exception that tells
 * bad form from bad size. The templates are instantiated at the end for the listed types.
 */
#include <charconv>
#include <concepts>

#include "engine/core/exception.h"
#include "engine/core/text.h"

namespace engine {

namespace {

template<class T> std::errc Read(std::string_view text, T& result)
{
    const auto isBlank = [](char c) { return c == ' ' || (c >= 9 && c <= 13); };
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    // from_chars takes no plus sign. Once it is gone, "+-5" would pass as -5, hence the second
    // look.
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        if (text.starts_with('-')) return std::errc::invalid_argument;
    }
    const std::string_view digits = text.substr(text.starts_with('-') ? 1 : 0);
    // Keeps out "inf" and "nan", which from_chars would accept for fractions.
    if (digits.empty() || !((digits[0] >= '0' && digits[0] <= '9') || digits[0] == '.'))
        return std::errc::invalid_argument;

    T value{};
    const char* const end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, value);
    // Anything left over makes the text invalid, as in "12a", even if the number before it is out
    // of range.
    if (read.ec == std::errc::invalid_argument || read.ptr != end) return std::errc::invalid_argument;
    if (read.ec == std::errc::result_out_of_range) {
        // Too small for a fraction is nothing, too large is an error.
        const bool tiny = std::floating_point<T> && (text.find("e-") != text.npos || text.find("E-") != text.npos ||
                                                     digits[0] == '0' || digits[0] == '.');
        // "1e-999" becomes 0, while "1e999" remains an error.
        if (!tiny) return read.ec;
        value = 0;
    }
    // Written only on success; after a failure the caller's variable is as before.
    result = value;
    return {};
}

}

template<class T> bool TryParseNumber(std::string_view text, T& result) { return Read(text, result) == std::errc{}; }

template<class T> T ParseNumber(std::string_view text)
{
    T result{};
    const auto error = Read(text, result);
    if (error == std::errc::result_out_of_range) {
        throw OverflowException("The number \"" + std::string(text) + "\" is too large or too small.");
    }
    if (error != std::errc{}) throw FormatException("\"" + std::string(text) + "\" is not a valid number.");
    return result;
}

#define NUMBER(T)                                       \
    template bool TryParseNumber(std::string_view, T&); \
    template T ParseNumber(std::string_view);

NUMBER(signed char)
NUMBER(unsigned char)
NUMBER(short)
NUMBER(unsigned short)
NUMBER(int)
NUMBER(unsigned)
NUMBER(long)
NUMBER(unsigned long)
NUMBER(long long)
NUMBER(unsigned long long)
NUMBER(float)
NUMBER(double)

}
