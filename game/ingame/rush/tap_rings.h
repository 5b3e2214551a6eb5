#pragma once

#include <vector>

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// Rings that run over the ground from its object, one for each blow.
class TapRings final : public Scenic {
public:
    void Add() { _ages.push_back(0); }

    void DrawMark(Scenery& scenery) override;

protected:
    void OnUpdate() override;

private:
    engine::Color Color{1, 0.9f, 0.55f, 1};
    float Speed = 16;  // units a second
    float Reach = 8;

    std::vector<float> _ages;
};

}
