#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// Red, green, blue and opacity, each 0..1. One that nobody set is invisible.
struct Color {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}

    static const Color White, Black, Clear;

    static constexpr Color FromBytes(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = 255)
    {
        return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
    }

    // "#rgb", "#rgba", "#rrggbb", "#rrggbbaa" or a name such as "lime".
    static bool TryParse(std::string_view text, Color& result);
    static Color Parse(std::string_view text, const Color& fallback);
    std::string ToString() const;  // "#rrggbbaa"

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
    constexpr bool operator==(const Color&) const = default;

    // How records keep it.
    friend std::string ToText(const Color& color) { return color.ToString(); }
    friend bool FromText(std::string_view text, Color& color) { return TryParse(text, color); }
};

inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

Color Lerp(const Color& from, const Color& to, float share);  // all four channels

}
