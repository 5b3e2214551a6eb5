#pragma once

#include <cstdint>

#include "engine/render/canvas.h"

// What the memory canvas does to rows of pixels, eight at a time. Most of a frame goes by here.
namespace engine {

// What becomes of a picture's pixels on their way: tinted, then veiled by the air.
class Shader {
public:
    explicit Shader(const Coat&);

    bool HidesAll() const { return _oddTimes >> 16 == 0; }
    bool ChangesNothing() const { return !_changes; }

private:
    friend struct Mixture;

    // By what the channels are multiplied, and what of the air is added: shares of 256, two in each number.
    std::uint32_t _evenTimes, _oddTimes, _evenPlus, _oddPlus;
    bool _isVeiled, _changes;
};

// Over what lies there.
void LayRow(const std::uint32_t* from, std::uint32_t* row, int count, const Shader&);

// `share` is the lower row's, of 256.
void MixRows(const std::uint32_t* upper, const std::uint32_t* lower, std::uint32_t share, std::uint32_t* to, int count);

// Between two neighbours of a row: the left one, and the right one's share of 256, twice in one number.
struct PlaceInRow {
    int left;
    std::uint32_t share;
};

// There are as many places as fill the last eight.
void LayPlaces(const std::uint32_t* from, const PlaceInRow* places, std::uint32_t* row, int count, const Shader&);

// A straight way through a picture, in 65536ths of a pixel.
struct Way {
    int x, y, stepX, stepY;
};

// Each place on the way is mixed of the four pixels around it, all of which the picture must have.
void LayWay(const std::uint32_t* from, int width, const Way&, std::uint32_t* row, int count, const Shader&);

}
