#pragma once

#include "engine/scenery/scenery.h"
#include "game/run/ground.h"

namespace Orvane {

// What the visible ground does to things that stand on it.
class Terrain final : public Relief {
public:
    Terrain(const View& view, const std::vector<Stretch>& ground, float travelled)
        : _view(view), _ground(ground), _travelled(travelled)
    {
    }

    std::optional<float> HeightAt(float x, float z) const override;
    float HiddenBelow(float x, float z) const override;

private:
    const View& _view;
    const std::vector<Stretch>& _ground;
    float _travelled;
};

}
