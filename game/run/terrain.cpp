#include "game/run/terrain.h"

#include <algorithm>

namespace Orvane {

std::optional<float> Terrain::HeightAt(float x, float z) const
{
    constexpr float shoulder = 1;
    const float distance = _travelled + z;
    std::optional<float> height;
    for (const auto& one : _ground) {
        if (distance < one.from || distance >= one.to || x < one.left - shoulder || x > one.right + shoulder) continue;
        height = std::max(height.value_or(-1e6f), one.HeightAt(distance));
    }
    return height;
}

float Terrain::HiddenBelow(float x, float z) const
{
    constexpr float shoulder = 0.5f, behind = 4, apart = 0.2f;
    float line = 1e6f;
    for (const auto& one : _ground) {
        const float from = std::max(one.from, _travelled - behind), to = std::min(one.to, _travelled + z - apart);
        if (from >= to || x < one.left - shoulder || x > one.right + shoulder) continue;
        // A straight piece hides most at one of its ends.
        for (const float end : {from, to}) line = std::min(line, _view({x, one.HeightAt(end), end - _travelled}).at.y);
    }
    return line;
}

}
