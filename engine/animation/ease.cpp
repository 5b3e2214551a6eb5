/*
 * Turns the share of time passed into the share of the way covered. Both ends are settled before
 * the curves, because the exponential ones don't quite meet them: InExpo would begin at about
 * 0.001 instead of 0.
 */
#include "engine/animation/ease.h"

#include <cmath>

namespace engine {

float Eased(Ease ease, float t)
{
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    const float left = 1 - t;
    switch (ease) {
        case Ease::Linear:
            return t;
        case Ease::InOutSine:
            return 0.5f - 0.5f * std::cos(t * 3.14159265f);
        case Ease::OutQuad:
            return 1 - left * left;
        case Ease::OutCubic:
            return 1 - left * left * left;
        case Ease::InOutCubic:
            return t < 0.5f ? 4 * t * t * t : 1 - 4 * left * left * left;
        case Ease::OutQuint:
            return 1 - left * left * left * left * left;
        case Ease::OutBack:
            // Passes the end on its way: t = 0.5 gives about 1.09.
            return 1 - left * left * (2.70158f * left - 1.70158f);
        case Ease::InExpo:
            return std::exp2(-10 * left);
        case Ease::OutExpo:
            return 1 - std::exp2(-10 * t);
        case Ease::InOutExpo:
            return t < 0.5f ? 0.5f * std::exp2(20 * t - 10) : 1 - 0.5f * std::exp2(10 - 20 * t);
    }
    return t;
}

}
