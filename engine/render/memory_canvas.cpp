#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <optional>
#include <utility>

#include "engine/render/canvas.h"

// Mixes pictures in plain memory, for where there is no display or no graphics chip. Whatever stands upright at its own
// size is copied row by row; all else is sampled smoothly at the place it comes from, so that turned things keep clean
// edges and move by less than a pixel.
//
// Most of a frame's time goes by here. Paper pictures are mostly flat colours: where neighbours are the same there is
// nothing to mix, and else their channels are mixed side by side.
namespace engine {

namespace {

// Compiled twice: processors of the last ten years take twice as many pixels at once.
#if defined(__x86_64__) && defined(__linux__) && !__has_feature(address_sanitizer)
#define FOR_WIDE_PROCESSORS __attribute__((target_clones("arch=x86-64-v3", "default")))
#else
#define FOR_WIDE_PROCESSORS
#endif

// A pixel's channels, with room to multiply them by 256: blue, green, red, opacity.
using Channels = std::uint16_t __attribute__((ext_vector_type(4)));
using TwoPixels = std::uint16_t __attribute__((ext_vector_type(8)));

template<class Wide, class Pixels> Wide Widened(Pixels pixels)
{
    using Bytes = std::uint8_t __attribute__((ext_vector_type(sizeof(Pixels))));
    return __builtin_convertvector(std::bit_cast<Bytes>(pixels), Wide);
}
std::uint32_t Narrowed(Channels channels)
{
    using Bytes = std::uint8_t __attribute__((ext_vector_type(4)));
    return std::bit_cast<std::uint32_t>(__builtin_convertvector(channels, Bytes));
}

// What becomes of a picture's pixels on their way: tinted, then veiled by the air.
class Shader {
public:
    explicit Shader(const Coat& coat)
    {
        const float alpha = std::clamp(coat.tint.a, 0.0f, 1.0f), veil = std::clamp(coat.haze.a, 0.0f, 1.0f);
        const auto share = [](float part) {
            return static_cast<std::uint16_t>(std::clamp(part, 0.0f, 1.0f) * 256 + 0.5f);
        };
        const Color &tint = coat.tint, &haze = coat.haze;
        _all = share(alpha);
        _times = {share(tint.b * alpha * (1 - veil)), share(tint.g * alpha * (1 - veil)),
                  share(tint.r * alpha * (1 - veil)), _all};
        _plus = {share(haze.b * alpha * veil), share(haze.g * alpha * veil), share(haze.r * alpha * veil), 0};
        _isPlain = veil == 0 && _times[0] == _all && _times[1] == _all && _times[2] == _all;
    }

    bool HidesAll() const { return _all == 0; }
    bool ChangesNothing() const { return _isPlain && _all == 256; }

    Channels operator()(Channels p) const { return (p * _times + Channels(p[3]) * _plus) >> 8; }
    std::uint32_t operator()(std::uint32_t p) const
    {
        return _isPlain ? Scaled(p, _all) : Narrowed((*this)(Widened<Channels>(p)));
    }

private:
    Channels _times, _plus;
    std::uint16_t _all;
    bool _isPlain;
};

FOR_WIDE_PROCESSORS void LayRow(const std::uint32_t* from, std::uint32_t* row, int count, const Shader& shader)
{
    if (shader.ChangesNothing()) {
        for (int x = 0; x < count; ++x) row[x] = Over(from[x], row[x]);
    } else {
        for (int x = 0; x < count; ++x) row[x] = Over(shader(from[x]), row[x]);
    }
}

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
    Bitmap bitmap;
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
        const Bitmap& from = known.bitmap;
        const Shader shader(coat);
        if (shader.HidesAll()) return;
        Clear();
        if (map.OnlyMoves()) {
            CopyRows(from, int(std::lround(map.origin.x)), int(std::lround(map.origin.y)), shader, known.isOpaque);
        } else {
            CopySampled(from, map, shader);
        }
    }

    void Fill(const PixelRect& rect, Color color) override
    {
        const PixelRect at = rect.Within(_clip);
        const std::uint32_t pixel = Pixel(color);
        Clear();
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
        for (std::size_t i = 0; i + 2 < corners.size(); i += 3) Triangle(corners[i], corners[i + 1], corners[i + 2]);
    }

private:
    void Clear()  // the frame before, as soon as something new is drawn
    {
        if (const auto color = std::exchange(_background, std::nullopt)) std::ranges::fill(_frame.pixels, *color);
    }

    void CopyRows(const Bitmap& from, int left, int top, const Shader& shader, bool isOpaque)
    {
        const PixelRect at = PixelRect{left, top, left + from.width, top + from.height}.Within(_clip);
        if (at.IsEmpty()) return;
        const int count = at.right - at.left;
        for (int y = at.top; y < at.bottom; ++y) {
            const std::uint32_t* source = from.Row(y - top) + (at.left - left);
            std::uint32_t* row = _frame.Row(y) + at.left;
            if (shader.ChangesNothing() && isOpaque) {
                std::copy_n(source, count, row);
            } else {
                LayRow(source, row, count, shader);
            }
        }
    }

    // Where a row begins in the picture and how far a step leads there, in 65536ths of a pixel.
    struct Way {
        Way(float fromX, float fromY, float acrossX, float acrossY)
            : x(Whole(fromX)), y(Whole(fromY)), stepX(Whole(acrossX)), stepY(Whole(acrossY))
        {
        }
        static int Whole(float v) { return int(std::clamp(v, -16000.0f, 16000.0f) * 65536); }

        void Go() { x += stepX, y += stepY; }
        // Whether all of its places have neighbours to the right and below, and one more beside them.
        bool StaysWithin(const Bitmap& picture, int count) const
        {
            const std::int64_t lastX = x + std::int64_t(stepX) * (count - 1),
                               lastY = y + std::int64_t(stepY) * (count - 1);
            return std::min<std::int64_t>(x, lastX) >= 0 &&
                   std::max<std::int64_t>(x, lastX) >> 16 < picture.width - 2 &&
                   std::min<std::int64_t>(y, lastY) >= 0 && std::max<std::int64_t>(y, lastY) >> 16 < picture.height - 1;
        }

        int x, y, stepX, stepY;
    };

    void CopySampled(const Bitmap& from, const Affine& map, const Shader& shader)
    {
        const float area = map.right.x * map.down.y - map.right.y * map.down.x;
        if (!(std::abs(area) > 1e-6f && std::abs(area) < 1e12f)) return;
        const float w = float(from.width), h = float(from.height);
        const auto [least, most] = map.ReachOf({0, 0, w, h});
        const PixelRect at =
            PixelRect{Below(least.x - 1), Below(least.y - 1), Above(most.x + 1), Above(most.y + 1)}.Within(_clip);

        const float stepX = map.down.y / area, stepY = -map.right.y / area;
        for (int y = at.top; y < at.bottom; ++y) {
            const float dx = at.left + 0.5f - map.origin.x, dy = y + 0.5f - map.origin.y;
            const float x0 = (dx * map.down.y - dy * map.down.x) / area - 0.5f;
            const float y0 = (dy * map.right.x - dx * map.right.y) / area - 0.5f;
            const Span all = Span{0, at.right - at.left}.Where(x0, stepX, -1, w).Where(y0, stepY, -1, h);
            if (all.begin == all.end) continue;
            // Within the picture each place has its neighbours, and pairs may be read; only at its rim must one ask.
            const Span inner = all.Where(x0, stepX, 0.01f, w - 2.01f).Where(y0, stepY, 0.01f, h - 1.01f);
            std::uint32_t* row = _frame.Row(y) + at.left;
            const auto mix = [&](int begin, int end) {
                const Way way(x0 + stepX * begin, y0 + stepY * begin, stepX, stepY);
                const int count = end - begin;
                if (!way.StaysWithin(from, count)) {
                    MixRow<true>(from, row + begin, count, way, shader);
                } else if (way.stepY == 0 && count > 8) {
                    MixLevelRow(from, row + begin, count, way, shader);
                } else {
                    MixRow<false>(from, row + begin, count, way, shader);
                }
            };
            mix(all.begin, inner.begin);
            mix(inner.begin, inner.end);
            mix(inner.end, all.end);
        }
    }

    // Lays one mixed pixel after the other, and colours a flat one only once.
    class Pen {
    public:
        explicit Pen(const Shader& shader) : _shader(shader), _changes(!shader.ChangesNothing()) {}

        void Flat(std::uint32_t pixel, std::uint32_t& under)
        {
            if (pixel == 0) return;
            if (pixel != _last) _last = pixel, _shaded = _changes ? _shader(pixel) : pixel;
            under = _shaded >> 24 == 255 ? _shaded : Over(_shaded, under);
        }
        void Mixed(Channels pixel, std::uint32_t& under) const
        {
            if (_changes) pixel = _shader(pixel);
            const std::uint16_t alpha = pixel[3];
            if (alpha < 255) pixel += Widened<Channels>(under) * std::uint16_t(256 - (alpha + (alpha >> 7))) >> 8;
            under = Narrowed(pixel);
        }

    private:
        const Shader& _shader;
        const bool _changes;
        std::uint32_t _last = 0, _shaded = 0;
    };

    // Two neighbours, the right one with this share.
    static Channels Between(TwoPixels pair, int share65536)
    {
        const auto right = std::uint16_t(share65536 >> 8 & 255), left = std::uint16_t(256 - right);
        const TwoPixels weighed = pair * TwoPixels{left, left, left, left, right, right, right, right};
        return (weighed.lo + weighed.hi) >> 8;
    }

    template<bool IsAtRim>
    static void MixRow(const Bitmap& from, std::uint32_t* row, int count, Way way, const Shader& shader)
    {
        Pen pen(shader);
        for (int i = 0; i < count; ++i, way.Go()) {
            const int left = way.x >> 16, top = way.y >> 16;
            std::uint64_t upper, lower;  // two neighbours each
            if constexpr (IsAtRim) {
                const auto at = [&](int x, int y) -> std::uint64_t {
                    return x < 0 || y < 0 || x >= from.width || y >= from.height ? 0 : from.Row(y)[x];
                };
                upper = at(left, top) | at(left + 1, top) << 32;
                lower = at(left, top + 1) | at(left + 1, top + 1) << 32;
            } else {
                const std::uint32_t* pixel = from.Row(top) + left;
                std::memcpy(&upper, pixel, sizeof upper);
                std::memcpy(&lower, pixel + from.width, sizeof lower);
            }
            if (upper == lower && std::uint32_t(upper) == upper >> 32) {
                pen.Flat(std::uint32_t(upper), row[i]);
                continue;
            }
            const auto down = std::uint16_t(way.y >> 8 & 255), rest = std::uint16_t(256 - down);
            pen.Mixed(Between((Widened<TwoPixels>(upper) * rest + Widened<TwoPixels>(lower) * down) >> 8, way.x),
                      row[i]);
        }
    }

    // Of a picture that isn't turned two rows are mixed first, many pixels at once; then each place has two neighbours.
    void MixLevelRow(const Bitmap& from, std::uint32_t* row, int count, Way way, const Shader& shader)
    {
        const auto [least, most] = std::minmax({way.x >> 16, (way.x + way.stepX * (count - 1)) >> 16});
        const int needed = (most - least + 3) & ~1;
        if (int(_mixed.size()) < needed) _mixed.resize(needed);
        const std::uint32_t *upper = from.Row(way.y >> 16) + least, *lower = upper + from.width;
        const auto down = std::uint16_t(way.y >> 8 & 255), rest = std::uint16_t(256 - down);
        for (int i = 0; i < needed; i += 2) {
            std::uint64_t above, below;
            std::memcpy(&above, upper + i, sizeof above);
            std::memcpy(&below, lower + i, sizeof below);
            using Bytes = std::uint8_t __attribute__((ext_vector_type(8)));
            const TwoPixels sum = (Widened<TwoPixels>(above) * rest + Widened<TwoPixels>(below) * down) >> 8;
            const Bytes both = __builtin_convertvector(sum, Bytes);
            std::memcpy(&_mixed[i], &both, sizeof both);
        }

        Pen pen(shader);
        const std::uint32_t* mixed = _mixed.data() - least;
        for (int x = 0; x < count; ++x, way.x += way.stepX) {
            std::uint64_t pair;
            std::memcpy(&pair, mixed + (way.x >> 16), sizeof pair);
            if (std::uint32_t(pair) == pair >> 32) {
                pen.Flat(std::uint32_t(pair), row[x]);
            } else {
                pen.Mixed(Between(Widened<TwoPixels>(pair), way.x), row[x]);
            }
        }
    }

    // A pixel belongs to the triangle that holds its middle, so that neighbours neither overlap nor gape.
    void Triangle(const Vertex& a, const Vertex& b, const Vertex& c)
    {
        const Vertex *top = &a, *middle = &b, *bottom = &c;
        if (middle->at.y < top->at.y) std::swap(top, middle);
        if (bottom->at.y < middle->at.y) std::swap(middle, bottom);
        if (middle->at.y < top->at.y) std::swap(top, middle);
        const int first = std::max(_clip.top, Above(top->at.y - 0.5f));
        const int last = std::min(_clip.bottom, Above(bottom->at.y - 0.5f));
        const Vector2 toMiddle = middle->at - top->at, toBottom = bottom->at - top->at;
        const float area = toMiddle.x * toBottom.y - toMiddle.y * toBottom.x;
        if (first >= last || std::abs(area) < 1e-6f) return;

        const bool isFlat = a.color == b.color && b.color == c.color;
        const std::uint32_t flat = Pixel(a.color);
        if (isFlat && flat == 0) return;
        const Slope slope(*top, *middle, *bottom, area);
        for (int y = first; y < last; ++y) {
            // The long side runs past both others.
            const float down = y + 0.5f - top->at.y, along = top->at.x + toBottom.x * (down / toBottom.y);
            const float other =
                down < toMiddle.y
                    ? top->at.x + toMiddle.x * (down / toMiddle.y)
                    : middle->at.x + (bottom->at.x - middle->at.x) * ((down - toMiddle.y) / (toBottom.y - toMiddle.y));
            const int left = std::max(_clip.left, Above(std::min(along, other) - 0.5f));
            const int right = std::min(_clip.right, Above(std::max(along, other) - 0.5f));
            if (left >= right) continue;
            std::uint32_t* row = _frame.Row(y);
            if (!isFlat) {
                slope.Paint(row, left, right, {left + 0.5f - top->at.x, down});
            } else if (flat >> 24 == 255) {
                std::fill(row + left, row + right, flat);
            } else {
                for (int x = left; x < right; ++x) row[x] = Over(flat, row[x]);
            }
        }
    }

    // Colours that run from corner to corner.
    class Slope {
    public:
        Slope(const Vertex& top, const Vertex& middle, const Vertex& bottom, float area) : _start(At(top.color))
        {
            const Values toMiddle = At(middle.color) - _start, toBottom = At(bottom.color) - _start;
            const Vector2 a = middle.at - top.at, b = bottom.at - top.at;
            _across = (toMiddle * b.y - toBottom * a.y) / area;
            _down = (toBottom * a.x - toMiddle * b.x) / area;
        }

        void Paint(std::uint32_t* row, int left, int right, Vector2 fromTop) const
        {
            Values color = _start + _across * fromTop.x + _down * fromTop.y + 0.5f;
            for (int x = left; x < right; ++x, color += _across) {
                const Values whole =
                    __builtin_elementwise_min(__builtin_elementwise_max(color, Values(0)), Values(255));
                row[x] = Over(Narrowed(__builtin_convertvector(whole, Channels)), row[x]);
            }
        }

    private:
        using Values = float __attribute__((ext_vector_type(4)));
        static Values At(const Color& c) { return Values{c.b, c.g, c.r, 1} * (c.a * 255); }

        Values _start, _across, _down;
    };

    Bitmap _frame;
    std::optional<std::uint32_t> _background;
    PixelRect _clip;
    std::vector<std::uint32_t> _mixed;  // a row on its way
};

}

std::unique_ptr<Canvas> Canvas::InMemory(int width, int height)
{
    return std::make_unique<MemoryCanvas>(width, height);
}

}
