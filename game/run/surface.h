#pragma once

#include "engine/render/ink.h"
#include "engine/scenery/light.h"
#include "engine/scenery/view.h"
#include "game/run/ground.h"
#include "game/run/lane.h"

namespace Orvane {

// A stretch of ground before the eye, for those who paint on it. Places are told by x and by their distance `s` along
// the course.
class Surface {
public:
    static constexpr float TileLength = 3;

    Surface(Ink& ink, const View& view, const Light& light, const Stretch& stretch, float travelled)
        : ink(ink), stretch(stretch), paint(*stretch.paint), _view(view), _light(light), _travelled(travelled)
    {
    }

    Ink& ink;
    const Stretch& stretch;
    const GroundPaint& paint;

    float Ahead(float s) const { return s - _travelled; }  // of the party
    View::Spot At(float x, float s, float lift = 0) const
    {
        return _view({x, stretch.HeightAt(s) + lift, s - _travelled});
    }
    Color Lit(Color color, float s) const { return _light.On(color, At(0, s).far); }

    // An upright rectangle of the ground, and a line over it whose width counts in the world.
    void Field(float left, float right, float near, float far, Color color) const
    {
        ink.Area({At(left, near).at, At(left, far).at, At(right, far).at, At(right, near).at}, color);
    }
    void Stroke(Vector2 from, Vector2 to, float width, Color color) const;
    Ink::Point PointAt(float x, float s, float lift, float width, Color color) const
    {
        const auto spot = At(x, s, lift);
        return {spot.at, width * spot.scale, color};
    }

private:
    const View& _view;
    const Light& _light;
    float _travelled;
};

// What lies on a field of the ground: blades of grass, joints, stitches. It shows how fast one runs.
void PaintPattern(const Surface& surface, int tile, float near, float far);

}
