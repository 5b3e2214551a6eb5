/*
 * Two ways to draw an index with the last one in mind: one draws again until it differs, the other
 * weighs the last one separately.
 */
#include "game/data/helpers/pickers.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "game/rules/draw.h"

namespace Orvane {

int NonOverlappingRandom::Next(int min, int max)
{
    // With a single value the loop below would never find a different one.
    if (max - min <= 1) return _prevIndex = min;
    int next = _prevIndex;
    while (next == _prevIndex) next = SharedRandom().Range(min, max);
    return _prevIndex = next;
}

int RefrainOverlappingRandom::Draw()
{
    if (_indexCount < 2) return _prevIndex = 0;
    constexpr int all = std::numeric_limits<int>::max();
    std::vector<int> weights(_indexCount, all / _indexCount);
    if (_prevIndex >= 0) {
        // The ratio becomes a share of the int range. With 3 indices and 0.1, the last one weighs
        // about 10% and the others about 45% each.
        const int again = ToInt32(_refrainRatio * 2147483648.0f);
        std::ranges::fill(weights, (all - again) / (_indexCount - 1));
        weights[_prevIndex] = again;
    }
    return _prevIndex = Rules::Draw(SharedRandom(), weights);
}

}
