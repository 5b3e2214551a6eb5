#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/color.h"
#include "engine/core/geometry.h"
#include "engine/core/large_memory.h"

namespace engine {

// A picture in memory: 0xAARRGGBB, the colours already multiplied with the opacity, so that mixing and smoothing stay
// simple and leave no dark seams.
struct Bitmap {
    Bitmap() = default;
    Bitmap(int width, int height) : width(width), height(height), pixels(std::size_t(width) * height) {}

    std::uint32_t* Row(int y) { return pixels.data() + std::size_t(y) * width; }
    const std::uint32_t* Row(int y) const { return pixels.data() + std::size_t(y) * width; }

    int width = 0;
    int height = 0;
    Vector2 origin;  // its point that lies where it is drawn; shadows and the like lie before it
    std::vector<std::uint32_t, LargeAllocator<std::uint32_t>> pixels;
};

std::uint32_t Pixel(const Color&);  // multiplied with its opacity

// Source over destination. `keep` is 256 for a clear source and 0 for an opaque one.
inline std::uint32_t Over(std::uint32_t source, std::uint32_t under)
{
    const std::uint32_t alpha = source >> 24;
    const std::uint32_t keep = 256 - (alpha + (alpha >> 7));
    return source + ((((under & 0xff00ff) * keep) >> 8) & 0xff00ff) + ((((under >> 8) & 0xff00ff) * keep) & 0xff00ff00);
}

inline std::uint32_t Scaled(std::uint32_t pixel, std::uint32_t by256)
{
    return ((((pixel & 0xff00ff) * by256) >> 8) & 0xff00ff) | ((((pixel >> 8) & 0xff00ff) * by256) & 0xff00ff00);
}

void Lay(const Bitmap& picture, Bitmap& onto, int x, int y);
Bitmap Trimmed(const Bitmap&);                         // without its clear borders
Bitmap Resized(const Bitmap&, int width, int height);  // smooth in both directions
Bitmap Cut(const Bitmap&, const Rect& part);           // from 0 to 1 in both directions

void RoundCorners(Bitmap&, float radius);

Bitmap Halved(const Bitmap&);  // in both directions, quickly

Bitmap ReadPicture(const std::string& path);  // png, jpg; empty if it can't be read
Bitmap DecodePicture(std::string_view file);  // the same from memory
Bitmap DecodeShapes(std::string_view svg);    // in its own size
void WritePng(const Bitmap&, const std::string& path);

}
