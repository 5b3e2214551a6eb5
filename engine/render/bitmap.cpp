#include "engine/render/bitmap.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <vector>

#include "engine/core/exception.h"

namespace engine {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
using FileSource = std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)>;

// What reads and draws pictures takes its memory from where they lie, too, from the start.
bool ShareMemory()
{
    const auto clear = [](std::size_t count, std::size_t size) {
        void* const piece = LargeMemory::Take(count * size);
        return piece ? std::memset(piece, 0, count * size) : nullptr;
    };
    const auto resize = [](void* old, std::size_t bytes) {
        const std::size_t size = LargeMemory::SizeOf(old);
        if (size == 0) return std::realloc(old, bytes);
        void* const piece = LargeMemory::Take(bytes);
        if (piece) {
            std::memcpy(piece, old, std::min(size, bytes));
            LargeMemory::GiveBack(old);
        }
        return piece;
    };
    return SDL_SetMemoryFunctions(&LargeMemory::Take, clear, resize, &LargeMemory::GiveBack) == 0;
}
[[maybe_unused]] const bool IsShared = ShareMemory();

// Colours are multiplied with their opacity.
void Premultiply(const std::uint32_t* from, std::uint32_t* to, int count)
{
    for (int i = 0; i < count; ++i) {
        const std::uint32_t pixel = from[i], alpha = pixel >> 24;
        const auto share = [&](int shift) {
            const std::uint32_t product = (pixel >> shift & 255) * alpha;
            return (product + 1 + (product >> 8)) >> 8;  // by 255
        };
        to[i] = alpha << 24 | share(0) << 16 | share(8) << 8 | share(16);
    }
}

Bitmap FromSurface(SDL_Surface* loaded)
{
    constexpr auto format = SDL_PIXELFORMAT_ABGR8888;  // of all drawings and most pictures
    Surface raw(loaded, &SDL_FreeSurface);
    if (raw && raw->format->format != format) raw.reset(SDL_ConvertSurfaceFormat(raw.get(), format, 0));
    if (!raw) return {};
    Bitmap result(raw->w, raw->h);
    for (int y = 0; y < raw->h; ++y) {
        const auto* row = static_cast<const std::byte*>(raw->pixels) + std::ptrdiff_t(raw->pitch) * y;
        Premultiply(reinterpret_cast<const std::uint32_t*>(row), result.Row(y), raw->w);
    }
    return result;
}

}

std::uint32_t Pixel(const Color& c)
{
    const float alpha = std::clamp(c.a, 0.0f, 1.0f);
    const auto part = [&](float v) {
        return static_cast<std::uint32_t>(std::clamp(v, 0.0f, 1.0f) * alpha * 255 + 0.5f);
    };
    return part(1) << 24 | part(c.r) << 16 | part(c.g) << 8 | part(c.b);
}

void Lay(const Bitmap& picture, Bitmap& onto, int x, int y)
{
    const int left = std::max(0, -x), right = std::min(picture.width, onto.width - x);
    for (int row = std::max(0, -y); row < std::min(picture.height, onto.height - y); ++row) {
        const std::uint32_t* from = picture.Row(row);
        std::uint32_t* to = onto.Row(row + y) + x;
        for (int i = left; i < right; ++i) to[i] = Over(from[i], to[i]);
    }
}

Bitmap Trimmed(const Bitmap& from)
{
    int left = from.width, top = from.height, right = 0, bottom = 0;
    for (int y = 0; y < from.height; ++y) {
        for (int x = 0; x < from.width; ++x) {
            if (from.Row(y)[x] == 0) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = y + 1;
        }
    }
    if (right <= left) return Bitmap(1, 1);
    Bitmap result(right - left, bottom - top);
    for (int y = 0; y < result.height; ++y) std::copy_n(from.Row(top + y) + left, result.width, result.Row(y));
    result.origin = from.origin - Vector2{float(left), float(top)};
    return result;
}

// Each new pixel is the mean of the area it covers; where the picture grows, it is mixed from its neighbours.
Bitmap Resized(const Bitmap& from, int width, int height)
{
    if (from.pixels.empty() || (width == from.width && height == from.height)) return from;
    struct Share {
        int pixel;
        float weight;
    };
    const auto shares = [](int size, int newSize) {
        std::vector<std::vector<Share>> all(newSize);
        const float ratio = float(size) / newSize, reach = std::max(1.0f, ratio);
        for (int i = 0; i < newSize; ++i) {
            const float middle = (i + 0.5f) * ratio - 0.5f;
            float sum = 0;
            for (int p = int(std::ceil(middle - reach)); p <= int(std::floor(middle + reach)); ++p) {
                const float weight = 1 - std::abs(p - middle) / reach;
                if (weight <= 0) continue;
                all[i].push_back({std::clamp(p, 0, size - 1), weight});
                sum += weight;
            }
            for (auto& share : all[i]) share.weight /= sum;
        }
        return all;
    };
    const auto across = shares(from.width, width), down = shares(from.height, height);

    // A pixel's channels are weighed side by side.
    using Channels = float __attribute__((ext_vector_type(4)));
    using Bytes = std::uint8_t __attribute__((ext_vector_type(4)));
    std::vector<Channels, LargeAllocator<Channels>> narrow(std::size_t(width) * from.height);
    for (int y = 0; y < from.height; ++y) {
        for (int x = 0; x < width; ++x) {
            Channels sum = 0;
            for (const auto& [pixel, weight] : across[x]) {
                sum += __builtin_convertvector(std::bit_cast<Bytes>(from.Row(y)[pixel]), Channels) * weight;
            }
            narrow[std::size_t(y) * width + x] = sum;
        }
    }
    Bitmap result(width, height);
    std::vector<Channels> sums(width);
    for (int y = 0; y < height; ++y) {
        std::ranges::fill(sums, Channels(0.5f));
        for (const auto& [row, weight] : down[y]) {
            const Channels* above = &narrow[std::size_t(row) * width];
            for (int x = 0; x < width; ++x) sums[x] += above[x] * weight;
        }
        for (int x = 0; x < width; ++x) {
            const Channels whole = __builtin_elementwise_min(sums[x], Channels(255));
            result.Row(y)[x] = std::bit_cast<std::uint32_t>(__builtin_convertvector(whole, Bytes));
        }
    }
    return result;
}

Bitmap Cut(const Bitmap& from, const Rect& part)
{
    const auto pixel = [](float share, int size) {
        return std::clamp(static_cast<int>(std::lround(share * static_cast<float>(size))), 0, size);
    };
    const int left = pixel(part.x, from.width), right = pixel(part.XMax(), from.width);
    const int top = pixel(part.y, from.height), bottom = pixel(part.YMax(), from.height);
    Bitmap result(right - left, bottom - top);
    for (int y = 0; y < result.height; ++y) std::copy_n(from.Row(top + y) + left, result.width, result.Row(y));
    return result;
}

void RoundCorners(Bitmap& bitmap, float radius)
{
    radius = std::min({radius, bitmap.width / 2.0f, bitmap.height / 2.0f});
    const int side = int(std::ceil(radius));
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const float outside = std::hypot(radius - x - 0.5f, radius - y - 0.5f) - radius + 0.5f;
            const auto keep = std::uint32_t(256 * (1 - std::clamp(outside, 0.0f, 1.0f)));
            for (std::uint32_t* row : {bitmap.Row(y), bitmap.Row(bitmap.height - 1 - y)}) {
                for (std::uint32_t* pixel : {row + x, row + bitmap.width - 1 - x}) *pixel = Scaled(*pixel, keep);
            }
        }
    }
}

Bitmap Halved(const Bitmap& from)
{
    Bitmap result((from.width + 1) / 2, (from.height + 1) / 2);
    result.origin = from.origin / 2;
    const auto mean = [](std::uint32_t a, std::uint32_t b) { return (a & b) + (((a ^ b) >> 1) & 0x7f7f7f7f); };
    for (int y = 0; y < result.height; ++y) {
        const std::uint32_t* upper = from.Row(2 * y);
        const std::uint32_t* lower = 2 * y + 1 < from.height ? from.Row(2 * y + 1) : nullptr;
        std::uint32_t* row = result.Row(y);
        for (int x = 0; x < result.width; ++x) {
            const int left = 2 * x, right = left + 1;
            const bool isWhole = right < from.width;
            const std::uint32_t above = mean(upper[left], isWhole ? upper[right] : 0);
            row[x] = mean(above, lower ? mean(lower[left], isWhole ? lower[right] : 0) : 0);
        }
    }
    return result;
}

Bitmap ReadPicture(const std::string& path) { return FromSurface(IMG_Load(path.c_str())); }

Bitmap DecodePicture(std::string_view file)
{
    const FileSource source(SDL_RWFromConstMem(file.data(), int(file.size())), &SDL_RWclose);
    const bool isKnown = source && (IMG_isPNG(source.get()) || IMG_isJPG(source.get()));
    return isKnown ? FromSurface(IMG_Load_RW(source.get(), 0)) : Bitmap();
}

Bitmap DecodeShapes(std::string_view svg)
{
    const FileSource source(SDL_RWFromConstMem(svg.data(), int(svg.size())), &SDL_RWclose);
    return FromSurface(IMG_LoadSVG_RW(source.get()));
}

void WritePng(const Bitmap& bitmap, const std::string& path)
{
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(bitmap.pixels.data()), bitmap.width,
                                           bitmap.height, 32, bitmap.width * 4, SDL_PIXELFORMAT_RGB888),
        &SDL_FreeSurface);
    if (!surface || IMG_SavePNG(surface.get(), path.c_str()) != 0) throw IOException(path + ": " + SDL_GetError());
}

}
