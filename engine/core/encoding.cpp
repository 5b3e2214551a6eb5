/*
 * Writes bytes as base64, hexadecimal or percent-escaped text, reads the first two back, and
 * converts text between UTF-8 and other encodings with iconv. Text inside the program is UTF-8:
 * Encode leads from it to the named encoding and Decode back to it, and both go round iconv when
 * the name itself means UTF-8. The base64 and hexadecimal readers throw at the first bad character
 * instead of returning a part.
 */
#include "engine/core/encoding.h"

#include <iconv.h>

#include <algorithm>
#include <cerrno>
#include <memory>

#include "engine/core/exception.h"
#include "engine/core/text.h"

namespace engine {

namespace {

constexpr std::string_view Base64Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::string_view HexDigits = "0123456789abcdef";

bool IsUtf8(const std::string& encoding)
{
    const std::string name = ToLower(encoding);
    return name == "utf-8" || name == "utf8";
}

// Changes what one encoding says into another. What the target lacks, or what is damaged, becomes one '?' for each
// UTF-16 unit or damaged byte.
std::string Convert(std::string_view text, const std::string& from, const std::string& to)
{
    // Windows and the game's tools mean their own, slightly larger set when they say Shift_JIS.
    const auto known = [](const std::string& name) {
        return ToLower(name) == "shift_jis" ? std::string("CP932") : name;
    };
    // iconv_open takes the target first and the source second.
    const auto opened = iconv_open(known(to).c_str(), known(from).c_str());
    // Failure is -1 here, not null. One side is UTF-8 in both callers, so the message names the
    // other one.
    if (opened == iconv_t(-1))
        throw ArgumentException("The text encoding \"" + (IsUtf8(to) ? from : to) + "\" is unknown.");
    const std::unique_ptr<void, int (*)(iconv_t)> converter(opened, iconv_close);

    std::string result;
    char* in = const_cast<char*>(text.data());
    std::size_t left = text.size();
    // Each round yields at most one buffer of output, while iconv itself moves `in` and `left`
    // forward past what it has read.
    while (left > 0) {
        char buffer[1024];
        char* out = buffer;
        std::size_t room = sizeof(buffer);
        const bool failed = iconv(opened, &in, &left, &out, &room) == std::size_t(-1);
        // Saved at once, because the append below may allocate and change errno.
        const int reason = errno;
        result.append(buffer, out);
        // E2BIG only means that the buffer is full; the next round goes on where this one stopped.
        if (!failed || reason == E2BIG) continue;
        std::size_t skipped = 1;
        if (IsUtf8(from)) {
            skipped = 0;
            // A character above 0xFFFF takes two units in UTF-16, hence two question marks.
            result.append(NextCharacter(std::string_view(in, left), skipped) > 0xFFFF ? 2 : 1, '?');
        } else {
            result += '?';
        }
        in += skipped;
        left -= skipped;
    }
    return result;
}

}

int HexValue(char c)
{
    // Adding 32 turns 'A' to 'F' into lower case, so one table serves both; the position in it is
    // the value.
    const auto value = HexDigits.find(c >= 'A' && c <= 'F' ? static_cast<char>(c + 32) : c);
    return value == HexDigits.npos ? -1 : static_cast<int>(value);
}

std::string ToBase64(ByteView bytes)
{
    std::string text;
    // Every started group of three bytes takes four letters: 4 bytes make 2 groups and so 8
    // letters.
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t at = 0; at < bytes.size(); at += 3) {
        const std::size_t count = std::min<std::size_t>(bytes.size() - at, 3);
        const std::uint32_t group =
            bytes[at] << 16 | (count > 1 ? bytes[at + 1] << 8 : 0) | (count > 2 ? bytes[at + 2] : 0);
        // A group of n bytes fills n + 1 letters and '=' fills the rest. The single byte 0x4D
        // gives the group 0x4D0000, whose first two sextets are 19 and 16: "TQ==".
        for (std::size_t i = 0; i < 4; ++i) text += i <= count ? Base64Letters[group >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

Bytes FromBase64(std::string_view text)
{
    Bytes bytes;
    bytes.reserve(text.size() / 4 * 3);
    std::uint32_t group = 0;
    int letters = 0, padding = 0;
    for (const char c : text) {
        if (c == ' ' || (c >= 9 && c <= 13)) continue;
        const auto value = Base64Letters.find(c);
        if (c == '=') ++padding;
        // Once padding has begun no letter may follow, and more than two '=' are refused.
        if ((c != '=' && (value == Base64Letters.npos || padding > 0)) || padding > 2) {
            throw FormatException("The text is not valid base64.");
        }
        // Padding shifts in zeros so that the bytes keep their places. The group is not reset
        // after four letters: older bits move above the lower 24, and the cast to a byte drops
        // them.
        group = group << 6 | (c == '=' ? 0 : static_cast<std::uint32_t>(value));
        if (++letters % 4 == 0) {
            for (int i = 0; i < 3 - padding; ++i) bytes.push_back(static_cast<std::uint8_t>(group >> (16 - 8 * i)));
        }
    }
    // '=' counts as a letter here, so text whose padding was left off is refused. Empty text gives
    // no bytes.
    if (letters % 4 != 0) throw FormatException("The text is not valid base64.");
    return bytes;
}

std::string ToHex(ByteView bytes)
{
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const auto byte : bytes) text.append({HexDigits[byte >> 4], HexDigits[byte & 15]});
    return text;
}

Bytes FromHex(std::string_view text)
{
    Bytes bytes;
    bytes.reserve(text.size() / 2);
    for (std::size_t at = 0; at < text.size(); at += 2) {
        const int high = HexValue(text[at]);
        // An odd length leaves the last digit without a partner, which counts as damage.
        const int low = at + 1 < text.size() ? HexValue(text[at + 1]) : -1;
        if (high < 0 || low < 0) throw FormatException("The text is not valid hexadecimal.");
        bytes.push_back(static_cast<std::uint8_t>(high << 4 | low));
    }
    return bytes;
}

std::string EscapeUri(std::string_view text)
{
    std::string result;
    for (const char c : text) {
        const bool plain = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' ||
                           c == '_' || c == '.' || c == '~';
        if (plain) {
            result += c;
        } else {
            // Works byte by byte, so a character of several UTF-8 bytes becomes several escapes:
            // "é" (C3 A9) turns into "%C3%A9".
            result += '%' + ToUpper(ToHex(BytesOf({&c, 1})));
        }
    }
    return result;
}

Bytes Encode(std::string_view text, const std::string& encoding)
{
    const std::string result = IsUtf8(encoding) ? std::string(text) : Convert(text, "UTF-8", encoding);
    return {result.begin(), result.end()};
}

std::string Decode(ByteView bytes, const std::string& encoding)
{
    return IsUtf8(encoding) ? ToUtf8(ToUtf16(TextOf(bytes))) : Convert(TextOf(bytes), encoding, "UTF-8");
}

}
