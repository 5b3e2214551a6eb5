#pragma once

#include <string>

#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// A flat picture that turns about its upright middle, as coins do. Those farther along the course turn a little later,
// so that a wave runs through a row of them.
class TurningSprite : public Scenic {
public:
    void DrawMark(Scenery& scenery) override;
    void Draw(Scenery& scenery) override;
    void MakeDrawings() const override;

private:
    std::string Picture;
    float Size = 1;
    float Shadow = 0;  // half its width
};

}
