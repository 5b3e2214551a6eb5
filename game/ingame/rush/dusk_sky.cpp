#include "game/ingame/rush/dusk_sky.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/render/painter.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(DuskSky, BASE(Graphic), FallTime, Depth)

void DuskSky::OnUpdate() { _age += Time().unscaledDelta; }

void DuskSky::Draw(Painter& painter, const Rect& area)
{
    const auto scope = painter.Keep();
    painter.Fade(Clamp01(_age / FallTime));
    const engine::Color night{0.17f, 0.13f, 0.42f, 0.82f}, light{1, 0.86f, 0.5f, 0.15f};
    painter.Gradient({area.x, area.y, area.width, Depth}, night, night.WithAlpha(0));

    constexpr int rays = 7;
    constexpr float half = 4 * DegreesToRadians, turn = 5 * DegreesToRadians;  // of a ray's width; a second
    const Vector2 from{area.Center().x, area.y + Depth * 0.8f};
    Vertex corners[3 * rays];
    for (int i = 0; i < rays; ++i) {
        const float angle = 180 * DegreesToRadians * (static_cast<float>(i) + 0.5f) / rays + turn * std::sin(_age);
        const auto at = [&](float way) {
            return from + Vector2{std::cos(angle + way), -std::sin(angle + way)} * Depth;
        };
        corners[3 * i] = {from, light};
        corners[3 * i + 1] = {at(-half), light};
        corners[3 * i + 2] = {at(half), light};
    }
    painter.Triangles(corners);
}

}
