#pragma once

#include <string>

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"

namespace engine {

// A short text or number in the world, before all that stands.
class WorldText : public Scenic {
public:
    std::string Text;
    std::string Style = "damage";
    float Size = 1;  // 1: a unit of its type is a hundredth of one of the world
    engine::Color Color{1, 1, 1, 1};
    bool IsSaidOnce = false;  // where the same word stands already, it isn't written over it

    void DrawAbove(Scenery& scenery) override;

private:
    bool IsSaidAlready() const;
};

}
