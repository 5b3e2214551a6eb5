#include "game/ingame/damage_vignette.h"

#include <cmath>

#include "engine/render/painter.h"
#include "engine/render/theme.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(DamageVignette, BASE(Graphic))

void DamageVignette::SetLife(float share) { _depth = share >= 0.5f ? 0 : share >= 0.25f ? 1 : 2; }

// Along the upper edge and a little way down both sides: further down lies the road, where red means something else.
void DamageVignette::Draw(Painter& painter, const Rect& area)
{
    if (_depth == 0) return;
    constexpr float sides = 0.55f;  // of the height
    const float pulse = 0.5f + 0.5f * std::sin(static_cast<float>(Time().real) * (_depth > 1 ? 6.0f : 3.0f));
    const float width = 28 * _depth + 18 * pulse;
    const auto red = Theme::Instance().ColorOf("red");
    const engine::Color outside = red.WithAlpha(0.25f + 0.3f * _depth), inside = red.WithAlpha(0);
    const float left = area.x, right = area.XMax(), top = area.y, end = top + sides * area.height;
    const Vertex corners[] = {{{left, top}, outside},
                              {{right, top}, outside},
                              {{right - width, top + width}, inside},
                              {{left, top}, outside},
                              {{right - width, top + width}, inside},
                              {{left + width, top + width}, inside},
                              {{left, top}, outside},
                              {{left + width, top + width}, inside},
                              {{left, end}, inside},
                              {{right, top}, outside},
                              {{right - width, top + width}, inside},
                              {{right, end}, inside}};
    painter.Triangles(corners);
}

}
