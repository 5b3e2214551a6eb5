#pragma once

#include <algorithm>
#include <memory>
#include <string_view>

#include "engine/render/canvas.h"
#include "engine/render/recent.h"

namespace engine {

// What has been drawn once, under a key that says all that its look depends on.
class TextureCache {
public:
    TextureCache(Canvas& canvas, std::size_t limit) : _canvas(canvas), _known(limit) {}

    using Known = std::shared_ptr<const Canvas::Texture>;  // a frame keeps what it shows

    Known Find(std::string_view key)
    {
        const auto* found = _known.Find(key);
        return found ? *found : nullptr;
    }
    Known Add(std::string_view key, Bitmap bitmap, bool mayBeFar = false)
    {
        const std::size_t bytes = bitmap.pixels.size() * 4;
        const Vector2 origin = bitmap.origin;
        // What was laid over each other may lack the last shade.
        const bool isOpaque =
            std::ranges::all_of(bitmap.pixels, [](std::uint32_t pixel) { return pixel >> 24 >= 254; });
        auto texture = _canvas.Upload(std::move(bitmap), mayBeFar);
        texture->origin = origin;
        texture->isOpaque = isOpaque;
        return _known.Add(key, std::move(texture), bytes);
    }
    std::size_t Bytes() const { return _known.Bytes(); }

private:
    Canvas& _canvas;
    Recent<Known> _known;
};

}
