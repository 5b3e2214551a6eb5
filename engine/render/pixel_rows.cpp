#include "engine/render/pixel_rows.h"

#include <algorithm>
#include <cstring>

#include "engine/core/wide_processors.h"

namespace engine {

namespace {

struct Eight {
    using Pixels = std::uint32_t __attribute__((ext_vector_type(8)));

    ALWAYS_INLINE static Eight At(const std::uint32_t* from)
    {
        Eight result;
        std::memcpy(&result.pixels, from, sizeof result.pixels);
        return result;
    }
    ALWAYS_INLINE void Store(std::uint32_t* to) const { std::memcpy(to, &pixels, sizeof pixels); }
    ALWAYS_INLINE bool IsClear() const { return __builtin_reduce_or(pixels) == 0; }

    Pixels pixels;
};

}

// Eight pixels with room to multiply their channels by 256: blue and red, green and opacity.
struct Mixture {
    using Channels = std::uint16_t __attribute__((ext_vector_type(16)));

    ALWAYS_INLINE static Mixture Of(const Eight& from)
    {
        return {reinterpret_cast<Channels>(from.pixels & 0xff00ff),
                reinterpret_cast<Channels>(from.pixels >> 8 & 0xff00ff)};
    }
    ALWAYS_INLINE Eight ToPixels() const
    {
        return {reinterpret_cast<Eight::Pixels>(even) | reinterpret_cast<Eight::Pixels>(odd) << 8};
    }

    ALWAYS_INLINE void Mix(const Mixture& other, const Eight& shares)
    {
        const auto share = reinterpret_cast<Channels>(shares.pixels);
        even = ((even << 8) + (other.even - even) * share) >> 8;
        odd = ((odd << 8) + (other.odd - odd) * share) >> 8;
    }

    ALWAYS_INLINE void Colour(const Shader& shader)
    {
        if (!shader._changes) return;
        const auto twice = [](std::uint32_t both, Channels& all) {
            all = reinterpret_cast<Channels>(Eight::Pixels(both));
        };
        Channels evenTimes, oddTimes, evenPlus, oddPlus, opacity;
        twice(shader._evenTimes, evenTimes), twice(shader._oddTimes, oddTimes);
        if (shader._isVeiled) {
            twice(shader._evenPlus, evenPlus), twice(shader._oddPlus, oddPlus);
            FindOpacity(opacity);
            even = (even * evenTimes + opacity * evenPlus) >> 8;
            odd = (odd * oddTimes + opacity * oddPlus) >> 8;
        } else {
            even = even * evenTimes >> 8;
            odd = odd * oddTimes >> 8;
        }
    }

    ALWAYS_INLINE void LayOver(std::uint32_t* row) const
    {
        Channels opacity;
        FindOpacity(opacity);
        const Channels keep = 256 - (opacity + (opacity >> 7));
        const Mixture under = Of(Eight::At(row));
        const Mixture sum{even + (under.even * keep >> 8), odd + (under.odd * keep >> 8)};
        sum.ToPixels().Store(row);
    }
    ALWAYS_INLINE void LayOver(std::uint32_t* row, int count) const
    {
        if (count >= 8) return LayOver(row);
        std::uint32_t pixels[8];
        ToPixels().Store(pixels);
        for (int i = 0; i < count; ++i) row[i] = Over(pixels[i], row[i]);
    }

    // For both channels of a pair.
    ALWAYS_INLINE void FindOpacity(Channels& opacity) const
    {
        opacity = __builtin_shufflevector(odd, odd, 1, 1, 3, 3, 5, 5, 7, 7, 9, 9, 11, 11, 13, 13, 15, 15);
    }

    Channels even, odd;
};

namespace {

// Pixels at eight places, and their neighbours to the right.
struct Neighbours {
    template<class Place> ALWAYS_INLINE static Neighbours At(const std::uint32_t* from, Place place)
    {
        using Pairs = std::uint64_t __attribute__((ext_vector_type(4)));
        const auto pair = [&](int i) ALWAYS_INLINE {
            std::uint64_t both;
            std::memcpy(&both, from + place(i), sizeof both);
            return both;
        };
        // In an order in which the processor can part them at once.
        const auto some = reinterpret_cast<Eight::Pixels>(Pairs{pair(0), pair(1), pair(4), pair(5)});
        const auto others = reinterpret_cast<Eight::Pixels>(Pairs{pair(2), pair(3), pair(6), pair(7)});
        return {{__builtin_shufflevector(some, others, 0, 2, 8, 10, 4, 6, 12, 14)},
                {__builtin_shufflevector(some, others, 1, 3, 9, 11, 5, 7, 13, 15)}};
    }

    Eight left, right;
};

}

Shader::Shader(const Coat& coat)
{
    const float alpha = std::clamp(coat.tint.a, 0.0f, 1.0f), veil = std::clamp(coat.haze.a, 0.0f, 1.0f);
    const auto both = [](float high, float low) {
        const auto share = [](float part) {
            return static_cast<std::uint32_t>(std::clamp(part, 0.0f, 1.0f) * 256 + 0.5f);
        };
        return share(high) << 16 | share(low);
    };
    const Color &tint = coat.tint, &haze = coat.haze;
    _evenTimes = both(tint.r * alpha * (1 - veil), tint.b * alpha * (1 - veil));
    _oddTimes = both(alpha, tint.g * alpha * (1 - veil));
    _evenPlus = both(haze.r * alpha * veil, haze.b * alpha * veil);
    _oddPlus = both(0, haze.g * alpha * veil);
    _isVeiled = veil > 0;
    _changes = _isVeiled || _evenTimes != both(1, 1) || _oddTimes != both(1, 1);
}

FOR_WIDE_PROCESSORS void LayRow(const std::uint32_t* from, std::uint32_t* row, int count, const Shader& shader)
{
    const auto lay = [&](const Eight& pixels) ALWAYS_INLINE {
        if (pixels.IsClear()) return;
        Mixture mixture = Mixture::Of(pixels);
        mixture.Colour(shader);
        mixture.LayOver(row, count);
    };
    for (; count >= 8; count -= 8, from += 8, row += 8) lay(Eight::At(from));
    std::uint32_t rest[8] = {};
    for (int i = 0; i < count; ++i) rest[i] = from[i];
    lay(Eight::At(rest));
}

FOR_WIDE_PROCESSORS void MixRows(const std::uint32_t* upper, const std::uint32_t* lower, std::uint32_t share,
                                 std::uint32_t* to, int count)
{
    const Eight shares{share << 16 | share};
    int i = 0;
    for (; i + 8 <= count; i += 8) {
        Mixture mixture = Mixture::Of(Eight::At(upper + i));
        mixture.Mix(Mixture::Of(Eight::At(lower + i)), shares);
        mixture.ToPixels().Store(to + i);
    }
    for (; i < count; ++i) to[i] = Scaled(upper[i], 256 - share) + Scaled(lower[i], share);
}

FOR_WIDE_PROCESSORS void LayPlaces(const std::uint32_t* from, const PlaceInRow* places, std::uint32_t* row, int count,
                                   const Shader& shader)
{
    for (; count > 0; count -= 8, places += 8, row += 8) {
        const Neighbours pixels = Neighbours::At(from, [&](int i) ALWAYS_INLINE { return places[i].left; });
        if (Eight{pixels.left.pixels | pixels.right.pixels}.IsClear()) continue;
        Eight shares;
        for (int i = 0; i < 8; ++i) shares.pixels[i] = places[i].share;
        Mixture mixture = Mixture::Of(pixels.left);
        mixture.Mix(Mixture::Of(pixels.right), shares);
        mixture.Colour(shader);
        mixture.LayOver(row, count);
    }
}

FOR_WIDE_PROCESSORS void LayWay(const std::uint32_t* from, int width, const Way& way, std::uint32_t* row, int count,
                                const Shader& shader)
{
    using Steps = std::int32_t __attribute__((ext_vector_type(8)));
    for (int done = 0; done < count; done += 8, row += 8) {
        Steps step = done + Steps{0, 1, 2, 3, 4, 5, 6, 7};
        if (count - done < 8) step = step < count ? step : count - 1;  // beyond there may be no picture
        const Steps x = way.x + step * way.stepX, y = way.y + step * way.stepY;
        const Steps places = (y >> 16) * width + (x >> 16);
        const auto place = [&](int i) ALWAYS_INLINE { return places[i]; };
        const Neighbours upper = Neighbours::At(from, place), lower = Neighbours::At(from + width, place);
        if (Eight{upper.left.pixels | upper.right.pixels | lower.left.pixels | lower.right.pixels}.IsClear()) continue;

        const Steps right = x >> 8 & 255, down = y >> 8 & 255;
        const Eight rightShares{reinterpret_cast<Eight::Pixels>(right << 16 | right)};
        const Eight lowerShares{reinterpret_cast<Eight::Pixels>(down << 16 | down)};
        Mixture mixture = Mixture::Of(upper.left), neighbour = Mixture::Of(upper.right);
        mixture.Mix(Mixture::Of(lower.left), lowerShares);
        neighbour.Mix(Mixture::Of(lower.right), lowerShares);
        mixture.Mix(neighbour, rightShares);
        mixture.Colour(shader);
        mixture.LayOver(row, count - done);
    }
}

}
