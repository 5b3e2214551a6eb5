#include "game/ui/disc.h"

#include <cmath>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/render/painter.h"

namespace Orvane {

FIELDS(Disc, BASE(Graphic))

void Disc::Draw(Painter& painter, const Rect& area)
{
    constexpr int corners = 72;
    constexpr float rim = 3;  // over which it fades out
    const Vector2 middle = area.Center();
    const auto at = [&](int corner, float radius) {
        const float angle = 360.0f / corners * static_cast<float>(corner) * DegreesToRadians;
        return middle + Vector2{std::sin(angle), std::cos(angle)} * radius;
    };
    const float radius = area.width / 2;
    const auto color = Color(), clear = color.WithAlpha(0);
    std::vector<engine::Vertex> all;
    for (int i = 0; i < corners; ++i) {
        const engine::Vertex left{at(i, radius - rim), color}, right{at(i + 1, radius - rim), color};
        const engine::Vertex outerLeft{at(i, radius), clear}, outerRight{at(i + 1, radius), clear};
        all.insert(all.end(), {{middle, color}, left, right, left, right, outerRight, left, outerRight, outerLeft});
    }
    painter.Triangles(all);
}

}
