/*
 * Paints Count triangles that spread evenly from the centre of the area.
 */
#include "game/ui/rays.h"

#include <cmath>

#include "engine/core/numbers.h"
#include "engine/render/painter.h"

namespace Orvane {

FIELDS(Rays, BASE(Graphic), Count, Reach, Width)

void Rays::Draw(Painter& painter, const Rect& area)
{
    const Vector2 from = area.Center();
    std::vector<engine::Vertex> corners;
    for (int i = 0; i < Count; ++i) {
        // With 16 beams, beam 1 has its middle at 22.5 degrees and, 11 wide, spans 17 to 28.
        const float middle = 360 * static_cast<float>(i) / static_cast<float>(Count);
        const auto end = [&](float degrees) {
            const float angle = degrees * DegreesToRadians;
            // 0 degrees gives (0, -Reach), 90 gives (Reach, 0).
            return from + Vector2{std::sin(angle), -std::cos(angle)} * Reach;
        };
        for (const Vector2 at : {from, end(middle - Width / 2), end(middle + Width / 2)})
            corners.push_back({at, Color()});
    }
    painter.Triangles(corners);
}

}
