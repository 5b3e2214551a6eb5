#include "game/ingame/damage_vignette.h"

#include <cmath>

#include "engine/render/painter.h"
#include "engine/render/theme.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(DamageVignette, BASE(Graphic))

void DamageVignette::SetLife(float share) { _depth = share >= 0.5f ? 0 : share >= 0.25f ? 1 : 2; }

// Four bands that fade inwards: what covers the whole screen would cost as much as the world.
void DamageVignette::Draw(Painter& painter, const Rect& area)
{
    if (_depth == 0) return;
    const float pulse = 0.5f + 0.5f * std::sin(static_cast<float>(Time().real) * (_depth > 1 ? 6.0f : 3.0f));
    const float width = 50 * _depth + 24 * pulse;
    const auto red = Theme::Instance().ColorOf("red");
    const engine::Color outside = red.WithAlpha(0.3f * _depth), inside = red.WithAlpha(0);
    const float left = area.x, right = area.XMax(), top = area.y, bottom = area.YMax();
    const Vector2 outer[] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
    const Vector2 inner[] = {{left + width, top + width},
                             {right - width, top + width},
                             {right - width, bottom - width},
                             {left + width, bottom - width}};
    Vertex corners[24];
    for (int i = 0, at = 0; i < 4; ++i) {
        const int next = (i + 1) % 4;
        for (const Vertex& corner : {Vertex{outer[i], outside},
                                     {outer[next], outside},
                                     {inner[next], inside},
                                     {outer[i], outside},
                                     {inner[next], inside},
                                     {inner[i], inside}}) {
            corners[at++] = corner;
        }
    }
    painter.Triangles(corners);
}

}
