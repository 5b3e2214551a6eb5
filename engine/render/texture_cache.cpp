/*
 * Keeps uploaded textures in a list, the last used in front, with a map from key to place, and
 * drops them from the back once their bytes pass the limit.
 */
#include "engine/render/texture_cache.h"

namespace engine {

const Canvas::Texture* TextureCache::Find(std::string_view key)
{
    const auto found = _byKey.find(key);
    if (found == _byKey.end()) return nullptr;
    _entries.splice(_entries.begin(), _entries, found->second);
    return found->second->texture.get();
}

const Canvas::Texture& TextureCache::Add(std::string_view key, Bitmap bitmap)
{
    const Vector2 origin = bitmap.origin;
    _entries.push_front({std::string(key), _canvas.Upload(std::move(bitmap))});
    _entries.front().texture->origin = origin;
    _byKey[_entries.front().key] = _entries.begin();
    _bytes += _entries.front().Bytes();
    // The newest stays even if it alone exceeds the limit, as the caller gets a reference to it.
    while (_bytes > _limit && _entries.size() > 1) {
        _bytes -= _entries.back().Bytes();
        _byKey.erase(_entries.back().key);
        _entries.pop_back();
    }
    return *_entries.front().texture;
}

}
