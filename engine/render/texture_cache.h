#pragma once

#include <memory>
#include <string_view>

#include "engine/render/canvas.h"
#include "engine/render/recent.h"

namespace engine {

// What has been drawn once, under a key that says all that its look depends on.
class TextureCache {
public:
    TextureCache(Canvas& canvas, std::size_t limit) : _canvas(canvas), _known(limit) {}

    const Canvas::Texture* Find(std::string_view key)
    {
        const auto* found = _known.Find(key);
        return found ? found->get() : nullptr;
    }
    const Canvas::Texture& Add(std::string_view key, Bitmap bitmap, bool mayBeFar = false)
    {
        const std::size_t bytes = bitmap.pixels.size() * 4;
        const Vector2 origin = bitmap.origin;
        auto& texture = _known.Add(key, _canvas.Upload(std::move(bitmap), mayBeFar), bytes);
        texture->origin = origin;
        return *texture;
    }
    std::size_t Bytes() const { return _known.Bytes(); }

private:
    Canvas& _canvas;
    Recent<std::unique_ptr<Canvas::Texture>> _known;
};

}
