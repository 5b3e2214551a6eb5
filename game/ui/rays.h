#pragma once

#include "engine/ui/graphic.h"
#include "framework/names.h"

namespace Orvane {

// Beams of light that leave its middle to all sides. They are so large that no picture of them is worth keeping.
class Rays : public Graphic {
public:
    Rays() { _touch = false; }
    void Draw(Painter& painter, const Rect& area) override;

private:
    int Count = 16;
    float Reach = 1500;
    float Width = 11;  // degrees
};

}
