#pragma once

#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/render/canvas.h"

namespace engine {

// What has been drawn once, under a key that says all that its look depends on. What was not used for longest goes
// when the memory is full.
class TextureCache {
public:
    TextureCache(Canvas& canvas, std::size_t limit) : _canvas(canvas), _limit(limit) {}

    const Canvas::Texture* Find(std::string_view key);
    const Canvas::Texture& Add(std::string_view key, Bitmap);
    std::size_t Bytes() const { return _bytes; }

private:
    struct Entry {
        std::string key;
        std::unique_ptr<Canvas::Texture> texture;
        std::size_t Bytes() const { return std::size_t(texture->width) * texture->height * 4; }
    };

    Canvas& _canvas;
    std::size_t _limit;
    std::size_t _bytes = 0;
    std::list<Entry> _entries;  // the latest used first
    std::unordered_map<std::string_view, std::list<Entry>::iterator> _byKey;
};

}
