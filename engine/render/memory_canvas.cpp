#include <algorithm>
#include <cmath>

#include "engine/render/canvas.h"

// Mixes pictures in plain memory, for where there is no display or no graphics chip. Whatever stands upright at its own
// size is copied row by row; all else is sampled smoothly at the place it comes from, so that turned things keep clean
// edges and move by less than a pixel.
namespace engine {

namespace {

struct Tint {
    explicit Tint(Color c)
        : alpha(Share(c.a)),
          red(Share(c.r * c.a)),
          green(Share(c.g * c.a)),
          blue(Share(c.b * c.a)),
          plain(red == alpha && green == alpha && blue == alpha)
    {
    }
    static std::uint32_t Share(float part)
    {
        return static_cast<std::uint32_t>(std::clamp(part, 0.0f, 1.0f) * 256 + 0.5f);
    }

    std::uint32_t operator()(std::uint32_t p) const
    {
        if (plain) return alpha == 256 ? p : Scaled(p, alpha);
        return (((p >> 24) * alpha >> 8) << 24) | ((((p >> 16) & 255) * red >> 8) << 16) |
               ((((p >> 8) & 255) * green >> 8) << 8) | ((p & 255) * blue >> 8);
    }

    std::uint32_t alpha, red, green, blue;
    bool plain;
};

// What is blown up beyond all bounds still has whole numbers for its edges.
int Below(float v) { return int(std::floor(std::clamp(v, -1e6f, 1e6f))); }
int Above(float v) { return int(std::ceil(std::clamp(v, -1e6f, 1e6f))); }

std::uint32_t Between(std::uint32_t a, std::uint32_t b, std::uint32_t share256)
{
    const std::uint32_t rest = 256 - share256;
    return (((a & 0xff00ff) * rest + (b & 0xff00ff) * share256) >> 8 & 0xff00ff) |
           (((a >> 8 & 0xff00ff) * rest + (b >> 8 & 0xff00ff) * share256) & 0xff00ff00);
}

class MemoryTexture : public Canvas::Texture {
public:
    explicit MemoryTexture(Bitmap picture) : bitmap(std::move(picture))
    {
        width = bitmap.width, height = bitmap.height;
    }
    Bitmap bitmap;
};

class MemoryCanvas : public Canvas {
public:
    MemoryCanvas(int width, int height) : _frame(width, height), _clip{0, 0, width, height} {}

    int Width() const override { return _frame.width; }
    int Height() const override { return _frame.height; }
    const Bitmap& Read() override { return _frame; }

    void Begin(Color background) override
    {
        _clip = {0, 0, Width(), Height()};
        std::fill(_frame.pixels.begin(), _frame.pixels.end(), Pixel(background));
    }

    std::unique_ptr<Texture> Upload(Bitmap bitmap) override
    {
        return std::make_unique<MemoryTexture>(std::move(bitmap));
    }
    void Clip(const PixelRect& clip) override { _clip = clip.Within({0, 0, Width(), Height()}); }

    void Copy(const Texture& texture, const Affine& map, Color color) override
    {
        const Bitmap& from = static_cast<const MemoryTexture&>(texture).bitmap;
        const Tint tint(color);
        if (tint.alpha == 0) return;
        if (map.OnlyMoves()) {
            CopyRows(from, int(std::lround(map.origin.x)), int(std::lround(map.origin.y)), tint);
        } else {
            CopySampled(from, map, tint);
        }
    }

    void Fill(const PixelRect& rect, Color color) override
    {
        const PixelRect at = rect.Within(_clip);
        const std::uint32_t pixel = Pixel(color);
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
        for (std::size_t i = 0; i + 2 < corners.size(); i += 3) Triangle(corners[i], corners[i + 1], corners[i + 2]);
    }

private:
    void CopyRows(const Bitmap& from, int left, int top, const Tint& tint)
    {
        const PixelRect at = PixelRect{left, top, left + from.width, top + from.height}.Within(_clip);
        if (at.IsEmpty()) return;
        const int count = at.right - at.left;
        for (int y = at.top; y < at.bottom; ++y) {
            const std::uint32_t* source = from.Row(y - top) + (at.left - left);
            std::uint32_t* row = _frame.Row(y) + at.left;
            if (!tint.plain) {
                for (int x = 0; x < count; ++x) row[x] = Over(tint(source[x]), row[x]);
            } else if (tint.alpha < 256) {
                for (int x = 0; x < count; ++x) row[x] = Over(Scaled(source[x], tint.alpha), row[x]);
            } else {
                for (int x = 0; x < count; ++x) row[x] = Over(source[x], row[x]);
            }
        }
    }

    void CopySampled(const Bitmap& from, const Affine& map, const Tint& tint)
    {
        const float area = map.right.x * map.down.y - map.right.y * map.down.x;
        if (!(std::abs(area) > 1e-6f && std::abs(area) < 1e12f)) return;
        const float w = float(from.width), h = float(from.height);
        const auto [least, most] = map.ReachOf({0, 0, w, h});
        const PixelRect at =
            PixelRect{Below(least.x - 1), Below(least.y - 1), Above(most.x + 1), Above(most.y + 1)}.Within(_clip);

        // A step to the right on the canvas is this step in the picture.
        const float stepX = map.down.y / area, stepY = -map.right.y / area;
        for (int y = at.top; y < at.bottom; ++y) {
            const float dx = at.left + 0.5f - map.origin.x, dy = y + 0.5f - map.origin.y;
            const float startX = (dx * map.down.y - dy * map.down.x) / area - 0.5f;
            const float startY = (dy * map.right.x - dx * map.right.y) / area - 0.5f;
            float first = 0, last = float(at.right - at.left);
            Narrow(startX, stepX, w, first, last);
            Narrow(startY, stepY, h, first, last);
            std::uint32_t* row = _frame.Row(y) + at.left;
            const int begin = int(std::ceil(first)), end = int(std::ceil(last));
            std::int64_t x16 = Times65536(startX + stepX * begin), y16 = Times65536(startY + stepY * begin);
            for (int i = begin; i < end; ++i, x16 += Times65536(stepX), y16 += Times65536(stepY)) {
                const std::uint32_t pixel = Sample(from, x16, y16);
                if (pixel) row[i] = Over(tint(pixel), row[i]);
            }
        }
    }

    // Leaves the steps for which -1 < start + step * i < size.
    static void Narrow(float start, float step, float size, float& first, float& last)
    {
        if (std::abs(step) < 1e-7f) {
            if (start <= -1 || start >= size) last = first;
            return;
        }
        const auto [from, to] = std::minmax({(-1 - start) / step, (size - start) / step});
        first = std::max(first, from);
        last = std::min(last, to);
    }

    static std::int64_t Times65536(float v) { return std::int64_t(v * 65536); }

    static std::uint32_t Sample(const Bitmap& from, std::int64_t x16, std::int64_t y16)
    {
        const int left = int(x16 >> 16), top = int(y16 >> 16);
        const auto right256 = std::uint32_t(x16 >> 8 & 255), down256 = std::uint32_t(y16 >> 8 & 255);
        if (left >= 0 && top >= 0 && left + 1 < from.width && top + 1 < from.height) {
            const std::uint32_t* p = from.Row(top) + left;
            return Between(Between(p[0], p[1], right256), Between(p[from.width], p[from.width + 1], right256), down256);
        }
        const auto at = [&](int px, int py) {
            return px < 0 || py < 0 || px >= from.width || py >= from.height ? 0 : from.Row(py)[px];
        };
        return Between(Between(at(left, top), at(left + 1, top), right256),
                       Between(at(left, top + 1), at(left + 1, top + 1), right256), down256);
    }

    // A pixel belongs to the triangle that holds its middle, so that neighbours neither overlap nor gape.
    void Triangle(const Vertex& a, const Vertex& b, const Vertex& c)
    {
        const float area = (b.at.x - a.at.x) * (c.at.y - a.at.y) - (b.at.y - a.at.y) * (c.at.x - a.at.x);
        if (std::abs(area) < 1e-6f) return;
        const bool isFlat = a.color == b.color && b.color == c.color;
        const std::uint32_t flat = Pixel(a.color);
        const auto [top, bottom] = std::minmax({a.at.y, b.at.y, c.at.y});
        const int last = std::min(_clip.bottom, Above(bottom - 0.5f));
        for (int y = std::max(_clip.top, Above(top - 0.5f)); y < last; ++y) {
            float left = 1e9f, right = -1e9f;
            for (const auto& [from, to] : {std::pair{&a, &b}, std::pair{&b, &c}, std::pair{&c, &a}}) {
                const auto [upper, lower] =
                    from->at.y < to->at.y ? std::pair{from->at, to->at} : std::pair{to->at, from->at};
                const float middle = y + 0.5f;
                if (middle < upper.y || middle >= lower.y) continue;
                const float x = upper.x + (lower.x - upper.x) * ((middle - upper.y) / (lower.y - upper.y));
                left = std::min(left, x);
                right = std::max(right, x);
            }
            std::uint32_t* row = _frame.Row(y);
            const int end = std::min(_clip.right, Above(right - 0.5f));
            for (int x = std::max(_clip.left, Above(left - 0.5f)); x < end; ++x) {
                row[x] = Over(isFlat ? flat : Mixed(a, b, c, area, {x + 0.5f, y + 0.5f}), row[x]);
            }
        }
    }

    static std::uint32_t Mixed(const Vertex& a, const Vertex& b, const Vertex& c, float area, Vector2 p)
    {
        const float ofB = ((p.x - a.at.x) * (c.at.y - a.at.y) - (p.y - a.at.y) * (c.at.x - a.at.x)) / area;
        const float ofC = ((b.at.x - a.at.x) * (p.y - a.at.y) - (b.at.y - a.at.y) * (p.x - a.at.x)) / area;
        const float ofA = 1 - ofB - ofC;
        return Pixel(
            {a.color.r * ofA + b.color.r * ofB + c.color.r * ofC, a.color.g * ofA + b.color.g * ofB + c.color.g * ofC,
             a.color.b * ofA + b.color.b * ofB + c.color.b * ofC, a.color.a * ofA + b.color.a * ofB + c.color.a * ofC});
    }

    Bitmap _frame;
    PixelRect _clip;
};

}

std::unique_ptr<Canvas> Canvas::InMemory(int width, int height)
{
    return std::make_unique<MemoryCanvas>(width, height);
}

}
