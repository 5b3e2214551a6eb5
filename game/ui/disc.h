#pragma once

#include "engine/ui/graphic.h"
#include "framework/names.h"

namespace Orvane {

// A round face as wide as its rectangle. One that grows over the whole screen is too large to be kept as a picture.
class Disc : public Graphic {
public:
    void Draw(Painter& painter, const Rect& area) override;
};

}
