#pragma once

#include <vector>

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// The ring on the ground that tells whose character this is, and the lane of one in the air. In a team the own one is
// larger, lies above all dust and has an arrow over its hero. Who has just been hit is seen before all that flies about
// him, words too.
class PlayerCircle : public Scenic {
public:
    void SetCircleColorFromPlayerIndex(int index);
    bool IsVisible = true;
    bool IsOwnInTeam = false;  // the one that its player looks for among others
    bool IsAlone = false;      // nobody to tell it from: it keeps away from the colour of danger

    void DrawMark(Scenery& scenery) override;
    void DrawAbove(Scenery& scenery) override;

private:
    void RaiseDanger(Scenery& scenery) const;
    void ShowDanger(Scenery& scenery) const;
    void ShowStruckHero(Scenery& scenery) const;

    std::vector<Color> CircleMaterials;  // one for each member
    Color _color;
};

}
