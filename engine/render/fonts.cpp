#include "engine/render/fonts.h"

#include <SDL2/SDL_ttf.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/theme.h"

namespace engine {

namespace {

constexpr float Measured = 100;  // large enough for exact widths in whole pixels

// An open face of a Japanese font holds 4 MB, so there are few: for each weight one that measures and one that draws,
// which takes the size and outline that is asked for.
class Fonts {
public:
    static Fonts& Instance()
    {
        static Fonts fonts;
        return fonts;
    }
    ~Fonts()
    {
        for (auto& font : _open) font.reset();
        TTF_Quit();
    }

    TTF_Font* ToMeasure(bool bold) { return Face(bold, false); }
    TTF_Font* ToDraw(bool bold, float size, int outline)
    {
        TTF_Font* font = Face(bold, true);
        if (!font) return nullptr;
        // At 18 points each dot per inch is a quarter of a pixel.
        const unsigned quarters = static_cast<unsigned>(std::clamp(int(std::lround(size * 4)), 4, 4000));
        TTF_SetFontSizeDPI(font, 18, quarters, quarters);
        if (TTF_GetFontOutline(font) != outline) TTF_SetFontOutline(font, outline);
        return font;
    }

private:
    Fonts() { TTF_Init(); }

    TTF_Font* Face(bool bold, bool draws)
    {
        auto& font = _open[bold * 2 + draws];
        if (!font) font.reset(Open(Theme::Instance().FontFile(bold)));
        if (!font && bold) font.reset(Open(Theme::Instance().FontFile(false)));
        return font.get();
    }

    static TTF_Font* Open(const std::string& path)
    {
        TTF_Font* font = TTF_OpenFontIndexDPI(path.c_str(), 18, 0, int(Measured) * 4, int(Measured) * 4);
        if (font) {
            TTF_SetFontHinting(font, TTF_HINTING_LIGHT_SUBPIXEL);
        } else {
            LogOnce(LogLevel::Warning, "The font " + path + " can't be opened: " + TTF_GetError());
        }
        return font;
    }

    std::unique_ptr<TTF_Font, void (*)(TTF_Font*)> _open[4] = {
        {nullptr, TTF_CloseFont}, {nullptr, TTF_CloseFont}, {nullptr, TTF_CloseFont}, {nullptr, TTF_CloseFont}};
};

// Japanese faces set kana, ideographs and full-width signs in squares: nothing to measure.
bool IsSquare(std::string_view text)
{
    for (std::size_t at = 0; at < text.size();) {
        const char32_t c = NextCharacter(text, at);
        const bool isSquare = (c >= 0x3000 && c < 0x3097) || (c >= 0x309B && c < 0x3100) ||
                              (c >= 0x3400 && c < 0xA000) || (c > 0xFF00 && c < 0xFF5F);
        if (!isSquare) return false;
    }
    return true;
}

std::size_t LettersIn(std::string_view text)
{
    return std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; });
}

}

float TextWidth(std::string_view text, bool bold)
{
    if (IsSquare(text)) return float(LettersIn(text));
    static std::unordered_map<std::string, float> known[2];
    auto& widths = known[bold];
    std::string key(text);
    if (const auto found = widths.find(key); found != widths.end()) return found->second;
    if (widths.size() > 20000) widths.clear();

    int width = int(LettersIn(text) * Measured);
    if (TTF_Font* font = Fonts::Instance().ToMeasure(bold)) TTF_SizeUTF8(font, key.c_str(), &width, nullptr);
    return widths[std::move(key)] = width / Measured;
}

void DrawText(std::string_view text, bool bold, float size, int outline, Color color, Bitmap& onto, int x, int baseline)
{
    TTF_Font* font = Fonts::Instance().ToDraw(bold, size, outline);
    const std::uint32_t full = Pixel(color);
    if (!font) {  // a bar for each letter still shows that there is text
        for (std::size_t i = 0; i < LettersIn(text); ++i) {
            Bitmap bar(int(size * 0.8f), int(size * 0.7f));
            std::ranges::fill(bar.pixels, full);
            Lay(bar, onto, x + int(i * size), baseline - bar.height);
        }
        return;
    }
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> letters(
        TTF_RenderUTF8_Blended(font, std::string(text).c_str(), {255, 255, 255, 255}), &SDL_FreeSurface);
    if (!letters) return;  // nothing but characters without width
    Bitmap colored(letters->w, letters->h);
    for (int row = 0; row < colored.height; ++row) {
        const auto* mask =
            reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(letters->pixels) + row * letters->pitch);
        for (int i = 0; i < colored.width; ++i) {
            const std::uint32_t cover = mask[i] >> 24;
            colored.Row(row)[i] = Scaled(full, cover + (cover >> 7));
        }
    }
    // The font counts its outline twice in the ascent.
    Lay(colored, onto, x - outline, baseline - TTF_FontAscent(font) + outline);
}

}
