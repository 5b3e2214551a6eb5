#pragma once

#include <string>
#include <vector>

#include "engine/core/color.h"
#include "engine/object/component.h"
#include "framework/names.h"

namespace Orvane {

ENUM(GroundPattern, Lawn, Planks, Snow, Bricks, Flags, Bark, Quilt)

// How one kind of ground is painted. It lies in settings/Grounds.
struct GroundPaint {
    GroundPattern Pattern = GroundPattern::Lawn;
    std::vector<Color> Tiles;  // in turn, across and along
    Color Shoulder;            // beside the lanes
    Color Rim;                 // hangs over at the edge
    Color Front, FrontDark;    // of its soil
    Color Light;               // of what lies on it: blades, joints, stitches
    Color Ink;
    float ShoulderWidth = 0.6f;
};

// A straight piece of ground as it is drawn. Distances count along the course, so that what is painted on it moves with
// it.
struct Stretch {
    float from = 0, to = 0;
    float height = 0, rise = 0;
    float left = 0, right = 0;        // the outer edges of its lanes
    float nearWall = 0, farWall = 0;  // so deep its sides go at both ends, if it lies above other ground
    bool goesOn = false;              // into the next without a step
    bool follows = false;             // the one before in the same way: nobody sees its near end
    bool liesAbove = false;           // other ground, with one of its ends at least
    float gap = 0;                    // before it, as far as one sees
    const GroundPaint* paint = nullptr;

    float HeightAt(float distance) const { return height + rise * (distance - from) / (to - from); }
};

// Ground to run on. The box collider on its object says where it is, this says what it looks like: so nobody runs on
// what isn't seen.
class Ground : public Component {
public:
    Stretch Shape(float travelled) const;
    void SettleIn(const std::string& place);  // one that says no paint of its own looks as the place does

private:
    std::string Paint;  // of settings/Grounds
};

// All that lies between two depths of the world, the farthest first; what lies above other ground comes last.
std::vector<Stretch> VisibleGround(float travelled, float from, float to);

}
