#pragma once

#include <vector>

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// Rings that run over the ground from its object, one for each blow.
class TapRings final : public Scenic {
public:
    void Add();

    void DrawMark(Scenery& scenery) override;

protected:
    void OnUpdate() override;

private:
    engine::Color Color{1, 0.9f, 0.55f, 1};
    float Speed = 16;  // units a second
    float Reach = 6;
    float Width = 0.16f;
    int Most = 3;  // at a time; they are dear to draw

    std::vector<float> _ages;
};

}
