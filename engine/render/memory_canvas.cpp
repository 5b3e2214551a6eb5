#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/render/canvas.h"
#include "engine/render/pixel_rows.h"
#include "engine/render/triangles.h"

// Mixes pictures in plain memory, for where there is no display or no graphics chip. Whatever stands upright at its own
// size is copied row by row; all else is sampled smoothly at the place it comes from, so that turned things keep clean
// edges and move by less than a pixel.
namespace engine {

namespace {

// What is blown up beyond all bounds still has whole numbers for its edges.
int Below(float v)
{
    v = std::clamp(v, -1e6f, 1e6f);
    const int whole = int(v);
    return whole - (float(whole) > v);
}
int Above(float v) { return -Below(-v); }

// Steps along a row.
struct Span {
    int begin = 0, end = 0;

    // Those at which low < start + step * i < high.
    Span Where(float start, float step, float low, float high) const
    {
        if (end <= begin) return {begin, begin};
        if (std::abs(step) < 1e-7f) return start > low && start < high ? *this : Span{begin, begin};
        const auto [first, last] = std::minmax({(low - start) / step, (high - start) / step});
        Span result{std::clamp(Above(first), begin, end), end};
        result.end = std::clamp(Above(last), result.begin, end);
        return result;
    }
};

class MemoryTexture : public Canvas::Texture {
public:
    explicit MemoryTexture(Bitmap picture) : bitmap(std::move(picture))
    {
        width = bitmap.width, height = bitmap.height;
    }

    // With a clear rim, so that nobody who mixes a pixel with its neighbours need ask whether there are any.
    static constexpr int Rim = 2;
    const Bitmap& Framed() const
    {
        if (_framed.pixels.empty()) {
            _framed = Bitmap(width + 2 * Rim, height + 2 * Rim);
            for (int y = 0; y < height; ++y) std::copy_n(bitmap.Row(y), width, _framed.Row(y + Rim) + Rim);
        }
        return _framed;
    }

    const Bitmap bitmap;

private:
    mutable Bitmap _framed;  // only of what is turned
};

class MemoryCanvas : public Canvas {
public:
    MemoryCanvas(int width, int height) : _frame(width, height), _clip{0, 0, width, height} {}

    int Width() const override { return _frame.width; }
    int Height() const override { return _frame.height; }
    const Bitmap& Read() override
    {
        Clear();
        return _frame;
    }

    void Begin(Color background) override
    {
        _clip = {0, 0, Width(), Height()};
        _background = Pixel(background);
    }
    bool Keep() override
    {
        _background.reset();
        return true;
    }

    std::unique_ptr<Texture> Upload(Bitmap bitmap, bool) override
    {
        return std::make_unique<MemoryTexture>(std::move(bitmap));
    }
    void Clip(const PixelRect& clip) override { _clip = clip.Within({0, 0, Width(), Height()}); }

    void Copy(const Texture& texture, const Affine& map, const Coat& coat) override
    {
        const auto& known = static_cast<const MemoryTexture&>(texture);
        const Shader shader(coat);
        if (shader.HidesAll()) return;
        if (map.OnlyMoves()) {
            CopyRows(known, int(std::lround(map.origin.x)), int(std::lround(map.origin.y)), shader);
        } else {
            Clear();
            CopySampled(known, map, shader);
        }
    }

    void Fill(const PixelRect& rect, Color color) override
    {
        const PixelRect at = rect.Within(_clip);
        const std::uint32_t pixel = Pixel(color);
        ClearAround(pixel >> 24 == 255 ? at : PixelRect());
        for (int y = at.top; y < at.bottom; ++y) {
            std::uint32_t* row = _frame.Row(y);
            if (pixel >> 24 == 255) {
                std::fill(row + at.left, row + std::max(at.left, at.right), pixel);
            } else {
                for (int x = at.left; x < at.right; ++x) row[x] = Over(pixel, row[x]);
            }
        }
    }

    void Triangles(std::span<const Vertex> corners) override
    {
        Clear();
        PaintTriangles(corners, _clip, _frame);
    }

private:
    void Clear()  // the frame before, as soon as something new is drawn
    {
        if (const auto color = std::exchange(_background, std::nullopt)) std::ranges::fill(_frame.pixels, *color);
    }

    void ClearAround(const PixelRect& covered)
    {
        const bool isCovered =
            covered.left == 0 && covered.top == 0 && covered.right == Width() && covered.bottom == Height();
        if (isCovered) {
            _background.reset();
        } else {
            Clear();
        }
    }

    void CopyRows(const MemoryTexture& from, int left, int top, const Shader& shader)
    {
        const PixelRect at = PixelRect{left, top, left + from.width, top + from.height}.Within(_clip);
        if (at.IsEmpty()) return;
        const bool isCover = from.isOpaque && shader.ChangesNothing();
        ClearAround(isCover ? at : PixelRect());
        const int count = at.right - at.left;
        for (int y = at.top; y < at.bottom; ++y) {
            const std::uint32_t* source = from.bitmap.Row(y - top) + (at.left - left);
            std::uint32_t* row = _frame.Row(y) + at.left;
            if (isCover) {
                std::copy_n(source, count, row);
            } else {
                LayRow(source, row, count, shader);
            }
        }
    }

    static int Whole65536(float v) { return int(std::clamp(v, -16000.0f, 16000.0f) * 65536); }

    void CopySampled(const MemoryTexture& from, const Affine& map, const Shader& shader)
    {
        const auto [least, most] = map.ReachOf({0, 0, float(from.width), float(from.height)});
        const PixelRect at =
            PixelRect{Below(least.x - 1), Below(least.y - 1), Above(most.x + 1), Above(most.y + 1)}.Within(_clip);
        const float area = map.right.x * map.down.y - map.right.y * map.down.x;
        if (at.IsEmpty() || !(std::abs(area) > 1e-6f && std::abs(area) < 1e12f)) return;
        if (map.right.y == 0 && map.down.x == 0) {
            CopyLevel(from.bitmap, map, at, shader);
        } else {
            CopyTurned(from, map, area, at, shader);
        }
    }

    // Of a picture that isn't turned two rows are mixed first, many pixels at once; then each place has two neighbours,
    // the same in all rows.
    void CopyLevel(const Bitmap& from, const Affine& map, const PixelRect& at, const Shader& shader)
    {
        const float stepX = 1 / map.right.x, x = (at.left + 0.5f - map.origin.x) * stepX - 0.5f;
        const Span seen = Span{0, at.right - at.left}.Where(x, stepX, -1, float(from.width));
        const int count = seen.end - seen.begin;
        if (count == 0) return;
        FindPlaces(Whole65536(x + stepX * seen.begin), Whole65536(stepX), count, from.width);
        const auto [least, most] = std::minmax(_places[0].left, _places[count - 1].left);
        const int begin = std::max(least - 1, 0), end = std::min(most + 1, from.width);
        for (int y = at.top; y < at.bottom; ++y) {
            const float down = (y + 0.5f - map.origin.y) / map.down.y - 0.5f;
            if (down <= -1 || down >= float(from.height)) continue;
            const int place = Whole65536(down), top = place >> 16;
            const std::uint32_t* upper = top >= 0 ? from.Row(top) : _clear.data();
            const std::uint32_t* lower = top + 1 < from.height ? from.Row(top + 1) : _clear.data();
            MixRows(upper + begin, lower + begin, place >> 8 & 255, &_mixed[begin + 1], end - begin);
            LayPlaces(_mixed.data(), _places.data(), _frame.Row(y) + at.left + seen.begin, count, shader);
        }
    }

    // In a row with a clear pixel before its first and two behind its last.
    void FindPlaces(int x, int step, int count, int width)
    {
        _places.assign((count + 7) / 8 * 8, {width + 1, 0});
        for (int i = 0; i < count; ++i, x += step) {
            _places[i] = {std::clamp((x >> 16) + 1, 0, width + 1), (x >> 8 & 255) * 0x10001u};
        }
        _mixed.assign(width + 3, 0);
        if (int(_clear.size()) < width) _clear.resize(width);
    }

    static bool IsWithin(const Way& way, int steps, const Bitmap& framed)
    {
        constexpr std::int64_t rim = MemoryTexture::Rim;
        const auto isWithin = [&](std::int64_t from, std::int64_t step, int size) {
            const auto [least, most] = std::minmax(from, from + step * steps);
            return least >> 16 >= -rim && most >> 16 < size - rim - 1;
        };
        return isWithin(way.x, way.stepX, framed.width) && isWithin(way.y, way.stepY, framed.height);
    }

    void CopyTurned(const MemoryTexture& texture, const Affine& map, float area, const PixelRect& at,
                    const Shader& shader)
    {
        const Bitmap& from = texture.Framed();
        const std::uint32_t* first = from.Row(MemoryTexture::Rim) + MemoryTexture::Rim;
        const float stepX = map.down.y / area, stepY = -map.right.y / area;
        for (int y = at.top; y < at.bottom; ++y) {
            const float dx = at.left + 0.5f - map.origin.x, dy = y + 0.5f - map.origin.y;
            const float fromX = (dx * map.down.y - dy * map.down.x) / area - 0.5f;
            const float fromY = (dy * map.right.x - dx * map.right.y) / area - 0.5f;
            const Span seen = Span{0, at.right - at.left}
                                  .Where(fromX, stepX, -1, float(texture.width))
                                  .Where(fromY, stepY, -1, float(texture.height));
            if (seen.begin == seen.end) continue;
            const Way way{Whole65536(fromX + stepX * seen.begin), Whole65536(fromY + stepY * seen.begin),
                          Whole65536(stepX), Whole65536(stepY)};
            if (!IsWithin(way, seen.end - seen.begin - 1, from)) continue;  // squeezed beyond what numbers can tell
            LayWay(first, from.width, way, _frame.Row(y) + at.left + seen.begin, seen.end - seen.begin, shader);
        }
    }

    Bitmap _frame;
    std::optional<std::uint32_t> _background;
    PixelRect _clip;
    std::vector<PlaceInRow> _places;            // of a row on its way
    std::vector<std::uint32_t> _mixed, _clear;  // that row, and one without anything
};

}

std::unique_ptr<Canvas> Canvas::InMemory(int width, int height)
{
    return std::make_unique<MemoryCanvas>(width, height);
}

}
