/*
 * Reads and writes UTF-8 and cuts text into pieces. NextCharacter takes one character off the text
 * and moves a position; the conversion to UTF-16, the UTF-16 lengths and parts, Trim and IsBlank
 * all loop over it and so agree on what damaged bytes mean. AppendUtf8 goes the other way, for
 * ToUtf8. Split, Join, Replace and the changes of case work on plain bytes and decode nothing.
 */
#include "engine/core/text.h"

#include <algorithm>

#include "engine/core/exception.h"

namespace engine {

namespace {

constexpr char32_t Replacement = 0xFFFD;

bool IsBlankCharacter(char32_t c)
{
    return (c >= 9 && c <= 13) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) ||
           c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

std::size_t UnitsOf(char32_t character) { return character > 0xFFFF ? 2 : 1; }

// Bytes of longer characters are all 80 or above, so changing ASCII letters byte by byte can't
// hurt them.
template<class F> std::string MapBytes(std::string_view text, F change)
{
    std::string result(text);
    for (char& c : result) c = change(c);
    return result;
}

}

// The position must lie inside the text. It moves past the first byte at once and past the rest
// only when the whole character is sound, so damage costs one byte and reading goes on right
// behind it: E2 82 41 gives U+FFFD twice and then A.
char32_t NextCharacter(std::string_view text, std::size_t& position)
{
    const auto lead = static_cast<unsigned char>(text[position++]);
    if (lead < 0x80) return lead;
    const int more = lead >= 0xC2 && lead < 0xE0 ? 1 : (lead & 0xF0) == 0xE0 ? 2 : lead >= 0xF0 && lead < 0xF5 ? 3 : 0;
    if (more == 0) return Replacement;

    char32_t character = lead & (0x3F >> more);
    std::size_t at = position;
    for (int i = 0; i < more; ++i, ++at) {
        if (at >= text.size() || (text[at] & 0xC0) != 0x80) return Replacement;
        character = character << 6 | (text[at] & 0x3F);
    }
    // A character written with more bytes than it needs is refused: E0 80 AF would come to 2F,
    // which is below 800.
    const char32_t smallest = more == 1 ? 0x80 : more == 2 ? 0x800 : 0x10000;
    if (character < smallest || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) return Replacement;
    position = at;
    return character;
}

void AppendUtf8(std::string& text, char32_t c)
{
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = Replacement;
    if (c < 0x80) {
        add(c);
    } else if (c < 0x800) {
        add(0xC0 | c >> 6), add(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        add(0xE0 | c >> 12), add(0x80 | (c >> 6 & 0x3F)), add(0x80 | (c & 0x3F));
    } else {
        add(0xF0 | c >> 18), add(0x80 | (c >> 12 & 0x3F)), add(0x80 | (c >> 6 & 0x3F)), add(0x80 | (c & 0x3F));
    }
}

std::u16string ToUtf16(std::string_view text)
{
    std::u16string units;
    units.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) {
        const char32_t c = NextCharacter(text, at);
        if (c > 0xFFFF) {
            // D7C0 is D800 less the 10000 that a pair leaves out, shifted by ten: U+1F600 becomes
            // D83D DE00.
            units += static_cast<char16_t>(0xD7C0 + (c >> 10));
            units += static_cast<char16_t>(0xDC00 | (c & 0x3FF));
        } else {
            units += static_cast<char16_t>(c);
        }
    }
    return units;
}

std::string ToUtf8(std::u16string_view units)
{
    std::string text;
    text.reserve(units.size());
    for (std::size_t at = 0; at < units.size(); ++at) {
        char32_t c = units[at];
        // Half a pair without its partner stays as it is here, and AppendUtf8 turns it into
        // U+FFFD.
        if ((c & 0xFC00) == 0xD800 && at + 1 < units.size() && (units[at + 1] & 0xFC00) == 0xDC00) {
            c = 0x10000 + ((c & 0x3FF) << 10) + (units[++at] & 0x3FF);
        }
        AppendUtf8(text, c);
    }
    return text;
}

std::size_t Utf16Length(std::string_view text)
{
    std::size_t length = 0;
    for (std::size_t at = 0; at < text.size();) length += UnitsOf(NextCharacter(text, at));
    return length;
}

std::string Utf16Part(std::string_view text, std::size_t start, std::size_t length)
{
    // With the default length the sum would overflow as soon as the start is above zero.
    const std::size_t end = length > SIZE_MAX - start ? SIZE_MAX : start + length;
    std::size_t from = text.size(), to = text.size(), unit = 0;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t before = at;
        const std::size_t next = unit + UnitsOf(NextCharacter(text, at));
        // Only characters that begin at the start or later and are complete by the end are taken.
        // With a, U+1F600 and b, two units from 0 give a alone, and two from 2 give b alone.
        if (unit >= start) from = std::min(from, before);
        if (next > end) {
            to = before;
            break;
        }
        unit = next;
    }
    return std::string(from < to ? text.substr(from, to - from) : "");
}

// Without a separator the whole text is one part. Empty text gives one empty part, or none when
// these are dropped.
std::vector<std::string> Split(std::string_view text, std::string_view separator, bool dropEmpty)
{
    std::vector<std::string> parts;
    const auto add = [&](std::string_view part) {
        if (!part.empty() || !dropEmpty) parts.emplace_back(part);
    };
    if (!separator.empty()) {
        for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size())) {
            add(text.substr(0, end));
        }
    }
    add(text);
    return parts;
}

std::string Join(std::string_view separator, const std::vector<std::string>& parts)
{
    std::string text;
    for (const auto& part : parts) {
        if (&part != parts.data()) text += separator;
        text += part;
    }
    return text;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to)
{
    // An empty search would be found at 0 for ever, without the text getting shorter.
    if (from.empty()) throw ArgumentException("Nothing can't be replaced.");
    std::string result;
    for (std::size_t at; (at = text.find(from)) != text.npos; text.remove_prefix(at + from.size())) {
        result.append(text.substr(0, at)).append(to);
    }
    return result.append(text);
}

std::string Trim(std::string_view text)
{
    std::size_t begin = text.size(), end = 0;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t before = at;
        if (IsBlankCharacter(NextCharacter(text, at))) continue;
        begin = std::min(begin, before);
        end = at;
    }
    return std::string(begin < end ? text.substr(begin, end - begin) : "");
}

bool IsBlank(std::string_view text)
{
    for (std::size_t at = 0; at < text.size();) {
        if (!IsBlankCharacter(NextCharacter(text, at))) return false;
    }
    return true;
}

std::string ToUpper(std::string_view text)
{
    return MapBytes(text, [](char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; });
}

std::string ToLower(std::string_view text)
{
    return MapBytes(text, [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
}

void AppendLiteral(std::string& text, std::string_view pattern, std::size_t& position)
{
    const char first = pattern[position++];
    if (first == '\\' && position < pattern.size()) {
        text += pattern[position++];
    } else if (first == '\'' || first == '"') {
        const auto end = std::min(pattern.find(first, position), pattern.size());
        text += pattern.substr(position, end - position);
        // A quote that is never closed runs to the end of the pattern, and the position then lies
        // one beyond its size: compare it with <, not with !=.
        position = end + 1;
    } else {
        text += first;
    }
}

}
