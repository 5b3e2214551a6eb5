/*
 * Turns text into colours and back, and blends two colours. Text with a leading # is read as hex
 * digits, other text is looked up in a table of names; both ways end in bytes that become channels
 * from 0 to 1.
 */
#include "engine/core/color.h"

#include <algorithm>
#include <cmath>

#include "engine/core/encoding.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"

namespace engine {

namespace {

struct NamedColor {
    std::string_view name;
    std::uint32_t value;
};

// Names stand in lower case, because TryParse lowers the text before it compares.
constexpr NamedColor names[] = {
    {"aqua", 0x00ffff},      {"black", 0x000000},   {"blue", 0x0000ff},    {"brown", 0xa52a2a},  {"cyan", 0x00ffff},
    {"darkblue", 0xa0},      {"fuchsia", 0xff00ff}, {"gray", 0x808080},    {"green", 0x008000},  {"grey", 0x808080},
    {"lightblue", 0xadd8e6}, {"lime", 0x00ff00},    {"magenta", 0xff00ff}, {"maroon", 0x800000}, {"navy", 0x000080},
    {"olive", 0x808000},     {"orange", 0xffa500},  {"purple", 0x800080},  {"red", 0xff0000},    {"silver", 0xc0c0c0},
    {"teal", 0x008080},      {"white", 0xffffff},   {"yellow", 0xffff00},
};

}

bool Color::TryParse(std::string_view text, Color& result)
{
    if (!text.starts_with('#')) {
        const auto found = std::find_if(std::begin(names), std::end(names),
                                        [name = ToLower(text)](const NamedColor& n) { return n.name == name; });
        if (found == std::end(names)) return false;
        // Narrowing to a byte drops the higher channels: 0xffa500 >> 8 is 0xffa5 and leaves 0xa5.
        result = FromBytes(found->value >> 16, found->value >> 8, found->value);
        return true;
    }
    text.remove_prefix(1);
    const bool brief = text.size() < 5;
    if (text.size() != 3 && text.size() != 4 && text.size() != 6 && text.size() != 8) return false;
    std::uint8_t parts[4] = {0, 0, 0, 255};
    for (std::size_t i = 0; i < text.size(); i += brief ? 1 : 2) {
        const int high = HexValue(text[i]);
        const int low = brief ? high : HexValue(text[i + 1]);
        if (high < 0 || low < 0) return false;
        // A single digit counts twice: "8" becomes 8 * 16 + 8 = 136, the same as "88".
        parts[brief ? i : i / 2] = static_cast<std::uint8_t>(high * 16 + low);
    }
    result = FromBytes(parts[0], parts[1], parts[2], parts[3]);
    return true;
}

Color Color::Parse(std::string_view text, const Color& fallback)
{
    Color result = fallback;
    // A text that can't be read leaves result untouched, so the fallback comes back.
    TryParse(text, result);
    return result;
}

std::string Color::ToString() const
{
    // Clamped first, as a value outside 0..1 would not fit the byte. 0.5 gives 127.5 and rounds to
    // 128.
    const auto byte = [](float part) { return static_cast<std::uint8_t>(std::lround(Clamp01(part) * 255)); };
    return "#" + ToHex(Bytes{byte(r), byte(g), byte(b), byte(a)});
}

Color Lerp(const Color& from, const Color& to, float share)
{
    const float t = Clamp01(share);
    return {LerpUnclamped(from.r, to.r, t), LerpUnclamped(from.g, to.g, t), LerpUnclamped(from.b, to.b, t),
            LerpUnclamped(from.a, to.a, t)};
}

}
