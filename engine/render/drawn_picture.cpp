#include "engine/render/drawn_picture.h"

#include <algorithm>
#include <cmath>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/render/canvas.h"
#include "engine/render/figure_sheet.h"
#include "engine/render/text.h"

namespace engine {

FIELDS(PictureLayer, backdrop, panel, picture, icon, figure, motion, text, style, x, y, width, height)
FIELDS(DrawnPicture, name, width, height, radius, layers)

namespace {

void DrawLayer(Painter& painter, const DrawnPicture& whole, const PictureLayer& layer)
{
    const Rect area{layer.x, layer.y, layer.width > 0 ? layer.width : whole.width,
                    layer.height > 0 ? layer.height : whole.height};
    if (!layer.backdrop.empty()) {
        const Color strong = MainColor(FigurePose(layer.backdrop, "idle", 0).Sheet());
        painter.Gradient(area, Lerp(strong, Color::White, 0.65f), Lerp(strong, Color::White, 0.2f));
    }
    if (!layer.panel.empty()) painter.Panel(layer.panel, area);
    if (!layer.picture.empty()) painter.Picture(layer.picture, area, Fit::Cover);
    if (!layer.icon.empty()) painter.Icon(layer.icon, area);
    if (!layer.figure.empty()) painter.Figure(FigurePose(layer.figure, layer.motion, 0), area.Position(), area.height);
    if (!layer.text.empty()) {
        const TextFormat format{
            .style = layer.style, .box = area.Size(), .across = Align::Middle, .down = Align::Middle, .smallest = 12};
        painter.Text(TextBlock(layer.text, format), area.Position());
    }
}

void RoundCorners(Bitmap& bitmap, float radius)
{
    for (int y = 0; y < bitmap.height; ++y) {
        const float downwards = std::max({radius - y - 0.5f, y + 0.5f - bitmap.height + radius, 0.0f});
        if (downwards == 0) continue;
        for (int x = 0; x < bitmap.width; ++x) {
            const float sideways = std::max({radius - x - 0.5f, x + 0.5f - bitmap.width + radius, 0.0f});
            const float cover = std::clamp(radius + 0.5f - std::hypot(sideways, downwards), 0.0f, 1.0f);
            std::uint32_t& pixel = bitmap.Row(y)[x];
            pixel = Scaled(pixel, std::uint32_t(cover * 256));
        }
    }
}

}

Bitmap DrawnPicture::Draw(int pixelsWide, int pixelsHigh) const
{
    // Drawn in its own shape, large enough for the wanted size, which may stretch it.
    const float scale = std::max(pixelsWide / width, pixelsHigh / height);
    const auto canvas =
        Canvas::InMemory(std::max(1, int(std::lround(width * scale))), std::max(1, int(std::lround(height * scale))));
    canvas->Begin(Color::Clear);
    Painter painter(*canvas, scale);
    for (const PictureLayer& layer : layers) DrawLayer(painter, *this, layer);
    Bitmap drawn = canvas->Read();
    if (radius > 0) RoundCorners(drawn, radius * scale);
    return Resized(drawn, pixelsWide, pixelsHigh);
}

std::optional<DrawnPicture> FindDrawnPicture(std::string_view address)
{
    const std::string own = "content/pictures/" + std::string(address.substr(0, address.rfind('.'))) + ".json";
    if (FileExists(own)) return FromJson<DrawnPicture>(ReadFile(own), own);

    static const std::vector<DrawnPicture> patterns = [] {
        const std::string path = "content/pictures/patterns.json";
        return FromJson<std::vector<DrawnPicture>>(ReadFile(path), path);
    }();
    for (const DrawnPicture& pattern : patterns) {
        const std::size_t asterisk = std::min(pattern.name.find('*'), pattern.name.size());
        const std::string_view before = std::string_view(pattern.name).substr(0, asterisk);
        const std::string_view after =
            std::string_view(pattern.name).substr(std::min(asterisk + 1, pattern.name.size()));
        if (address.size() < before.size() + after.size() || !address.starts_with(before) || !address.ends_with(after))
            continue;
        const std::string met(address.substr(before.size(), address.size() - before.size() - after.size()));
        DrawnPicture picture = pattern;
        for (PictureLayer& layer : picture.layers) {
            for (std::string* text : {&layer.backdrop, &layer.picture, &layer.icon, &layer.figure, &layer.text}) {
                *text = Replace(*text, "*", met);
            }
        }
        return picture;
    }
    return {};
}

}
