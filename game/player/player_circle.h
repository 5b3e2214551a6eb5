#pragma once

#include <vector>

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// The ring on the ground that tells whose character this is, and the lane of one in the air.
class PlayerCircle : public Scenic {
public:
    void SetCircleColorFromPlayerIndex(int index);
    bool IsVisible = true;

    void DrawMark(Scenery& scenery) override;

private:
    std::vector<Color> CircleMaterials;  // one for each member
    Color _color;
};

}
