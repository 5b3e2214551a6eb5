/*
 * Fills triangles into a bitmap in memory, three corners at a time. Each one is sorted from top to
 * bottom, cut into horizontal strips within the clip, and painted strip by strip. A single colour
 * is written or blended directly, while differing corners go through a slope that steps the colour
 * from pixel to pixel. Colours are multiplied with their opacity before they are mixed.
 */
#include "engine/render/triangles.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <utility>

#include "engine/core/wide_processors.h"

// Most triangles are the soft rims of lines, a pixel wide and many rows high. So the strips that one covers are found
// for eight rows at once.
namespace engine {

namespace {

using Colour = float __attribute__((ext_vector_type(4)));  // blue, green, red, opacity

// Rounds up. 2.3 is cut to 2 and the comparison adds 1; -2.3 is cut to -2, which is already above
// it. Something that isn't a number fails the first comparison and becomes -1e6, so the conversion
// stays defined.
ALWAYS_INLINE int Above(float v)
{
    v = v > -1e6f ? v < 1e6f ? v : 1e6f : -1e6f;  // what is blown up beyond all bounds still has whole numbers
    const int whole = static_cast<int>(v);
    return whole + (static_cast<float>(whole) < v);
}

ALWAYS_INLINE void Fill(std::uint32_t* row, int count, std::uint32_t pixel)
{
    using Pixels = std::uint32_t __attribute__((ext_vector_type(8)));
    const Pixels pixels = pixel;
    if (count < 8) {
        for (int i = 0; i < count; ++i) row[i] = pixel;
        return;
    }
    for (int i = 0; i < count - 8; i += 8) std::memcpy(row + i, &pixels, sizeof pixels);
    // The last eight may overlap those before, which saves a loop for the rest: 20 pixels are
    // written from 0, 8 and 12.
    std::memcpy(row + count - 8, &pixels, sizeof pixels);
}

struct Strip {
    int y, left, right;
};

struct Triangle {
    const Vertex *top, *middle, *bottom;
    Vector2 toMiddle, toBottom, fromMiddle;

    ALWAYS_INLINE Triangle(const Vertex& a, const Vertex& b, const Vertex& c) : top(&a), middle(&b), bottom(&c)
    {
        // Three swaps sort the corners by height. Two at the same height leave one short side with
        // no height, which FindStrips has to bear.
        if (middle->at.y < top->at.y) std::swap(top, middle);
        if (bottom->at.y < middle->at.y) std::swap(middle, bottom);
        if (middle->at.y < top->at.y) std::swap(top, middle);
        toMiddle = middle->at - top->at, toBottom = bottom->at - top->at, fromMiddle = bottom->at - middle->at;
    }

    // Twice the area, with a sign that depends on which side the middle corner lies.
    ALWAYS_INLINE float Area() const { return toMiddle.x * toBottom.y - toMiddle.y * toBottom.x; }

    // Those that aren't empty, of eight rows from here on; returns how many.
    ALWAYS_INLINE int FindStrips(int y, int end, const PixelRect& clip, Strip (&strips)[8]) const
    {
        using Rows = float __attribute__((ext_vector_type(8)));
        using Wholes = std::int32_t __attribute__((ext_vector_type(8)));
        const Wholes rows = y + Wholes{0, 1, 2, 3, 4, 5, 6, 7};
        const Rows down = __builtin_convertvector(rows, Rows) + 0.5f - top->at.y;
        // The long side runs past both others.
        const Rows along = top->at.x + toBottom.x * (down / toBottom.y);
        const Rows upper = top->at.x + toMiddle.x * (down / toMiddle.y);
        const Rows lower = middle->at.x + fromMiddle.x * ((down - toMiddle.y) / fromMiddle.y);
        // A flat upper side makes `upper` useless, but then no row lies above the middle corner
        // and `lower` is taken. With a flat lower side it is the other way round.
        const Rows other = down < toMiddle.y ? upper : lower;

        const Rows clipLeft = static_cast<float>(clip.left), clipRight = static_cast<float>(clip.right);
        // Less a half and rounded up, an edge at 3.2 begins with pixel 3, whose middle is 3.5, and
        // one at 3.7 with pixel 4. Right ends are rounded alike, so a shared edge ends one
        // triangle where the next begins.
        Rows from = (along < other ? along : other) - 0.5f, to = (along < other ? other : along) - 0.5f;
        from = from > clipLeft ? from : clipLeft, to = to < clipRight ? to : clipRight;
        // The opposite bounds too: a row wholly beside the clip becomes empty, and the numbers
        // stay small enough to convert.
        from = from < clipRight ? from : clipRight, to = to > clipLeft ? to : clipLeft;
        const Wholes wholeFrom = __builtin_convertvector(from, Wholes), wholeTo = __builtin_convertvector(to, Wholes);
        const Wholes left = wholeFrom - (__builtin_convertvector(wholeFrom, Rows) < from);  // true is -1
        const Wholes right = wholeTo - (__builtin_convertvector(wholeTo, Rows) < to);
        int count = 0;
        for (int i = 0; i < 8; ++i) {
            strips[count] = {y + i, left[i], right[i]};
            // Each row is written, but the count moves on just for a good one, so the next
            // overwrites an empty one without a branch.
            count += y + i < end && left[i] < right[i];
        }
        return count;
    }
};

// Colours that run from corner to corner.
struct Slope {
    ALWAYS_INLINE static Colour At(const Color& c) { return Colour{c.b, c.g, c.r, 1} * (c.a * 255); }

    ALWAYS_INLINE explicit Slope(const Triangle& t) : start(At(t.top->color))
    {
        const Colour toMiddle = At(t.middle->color) - start, toBottom = At(t.bottom->color) - start;
        // Solves for the two steps that lead from the top colour to both others. The sign of the
        // area cancels out, so the order of the corners doesn't matter.
        across = (toMiddle * t.toBottom.y - toBottom * t.toMiddle.y) / t.Area();
        down = (toBottom * t.toMiddle.x - toMiddle * t.toBottom.x) / t.Area();
    }

    ALWAYS_INLINE void Paint(std::uint32_t* row, const Strip& strip, Vector2 top) const
    {
        using Bytes = std::uint8_t __attribute__((ext_vector_type(4)));
        // The colour at the middle of the first pixel; the last half turns the cut to whole
        // numbers into rounding.
        Colour color = start + across * (strip.left + 0.5f - top.x) + down * (strip.y + 0.5f - top.y) + 0.5f;
        for (int x = strip.left; x < strip.right; ++x, color += across) {
            // Repeated adding can drift a little past the ends, and a byte can't hold that.
            const Colour positive = color > 0.0f ? color : 0.0f, whole = positive < 255.0f ? positive : 255.0f;
            row[x] = Over(std::bit_cast<std::uint32_t>(__builtin_convertvector(whole, Bytes)), row[x]);
        }
    }

    Colour start, across, down;
};

}

FOR_WIDE_PROCESSORS void PaintTriangles(std::span<const Vertex> corners, const PixelRect& clip, Bitmap& frame)
{
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Triangle triangle(corners[i], corners[i + 1], corners[i + 2]);
        const int first = std::max(clip.top, Above(triangle.top->at.y - 0.5f));
        const int last = std::min(clip.bottom, Above(triangle.bottom->at.y - 0.5f));
        // Slope divides by the area, so slivers must be gone before it is made.
        if (first >= last || std::abs(triangle.Area()) < 1e-6f) continue;

        const Color& color = corners[i].color;
        const bool isFlat = color == corners[i + 1].color && color == corners[i + 2].color;
        const std::uint32_t flat = Pixel(color);
        if (isFlat && flat == 0) continue;
        const Slope slope(triangle);
        Strip strips[8];
        for (int y = first; y < last; y += 8) {
            const int count = triangle.FindStrips(y, last, clip, strips);
            for (const Strip& strip : std::span(strips, count)) {
                std::uint32_t* row = frame.Row(strip.y);
                if (!isFlat) {
                    slope.Paint(row, strip, triangle.top->at);
                } else if (flat >> 24 == 255) {
                    // Nothing shows through full opacity, so the old pixels needn't be read.
                    Fill(row + strip.left, strip.right - strip.left, flat);
                } else {
                    for (int x = strip.left; x < strip.right; ++x) row[x] = Over(flat, row[x]);
                }
            }
        }
    }
}

}
