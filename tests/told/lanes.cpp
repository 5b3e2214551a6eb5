/*
 * Turns positions across the course into a pattern of four lanes, and merges such patterns.
 */
#include "tests/told/lanes.h"

namespace {

constexpr float Width = 1.5f, First = -2.25f;

}

std::string Lanes(float left, float right)
{
    std::string lanes = "....";
    for (std::size_t i = 0; i < lanes.size(); ++i) {
        const float middle = First + Width * static_cast<float>(i);
        // A lane counts when its middle is covered: LanesAt(0.75) spans 0 to 1.5 and gives "..x.".
        if (left < middle && middle < right) lanes[i] = 'x';
    }
    return lanes;
}

std::string LanesAt(float x) { return Lanes(x - Width / 2, x + Width / 2); }

std::string Together(std::string lanes, const std::string& others)
{
    for (std::size_t i = 0; i < lanes.size(); ++i) {
        if (others[i] == 'x') lanes[i] = 'x';
    }
    return lanes;
}
