#pragma once

#include <algorithm>
#include <cmath>

namespace engine {

// A window's frame waits for the screen, which shows a new one at each of its own beats. So that all frames last
// equally long, each is held back until just before its beat: every one of a screen with 60 or 90 a second, every
// second one of a faster one. Seconds from the last frame; none is wanted more often than `perSecond`, unless that is
// 0.
inline double UntilHandedOver(double screensRate, double perSecond)
{
    constexpr double margin = 0.5;  // of a beat
    const double beats = perSecond > 0 ? std::max(1.0, std::floor(screensRate / perSecond + 0.01)) : 1;
    return (beats - margin) / screensRate;
}

}
