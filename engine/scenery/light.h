#pragma once

#include <algorithm>
#include <cmath>

#include "engine/core/color.h"

namespace engine {

// What the sun and the air make of colours.
struct Light {
    Color color{1, 1, 1, 1};  // of the sun, on everything
    Color fog{1, 1, 1, 1};
    float density = 0;
    Color clouds{1, 1, 1, 1};

    static constexpr float ClearAir = 30;  // before the eye

    float FogAt(float far) const
    {
        const float thick = std::max(0.0f, far - ClearAir) * density;
        return 1 - std::exp(-thick * thick);
    }
    Color On(Color surface, float far) const { return Lerp(surface * color, fog, FogAt(far)).WithAlpha(surface.a); }
};

}
