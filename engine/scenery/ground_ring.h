#pragma once

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"

namespace engine {

// A ring on the ground below its object: it tells where somebody in the air will come down.
class GroundRing final : public Scenic {
public:
    float Radius = 0.62f;
    float Width = 0.07f;
    engine::Color Color{1, 1, 1, 1};

    void DrawMark(Scenery& scenery) override;
};

}
