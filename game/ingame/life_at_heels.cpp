/*
 * Draws a gauge with a heart beside it under the party's place on the screen while the party
 * counts as hurt. OnScreen decides whether and where, in pixels, and Draw turns that into the
 * units of its area; an empty rectangle means that nothing is drawn.
 */
#include "game/ingame/life_at_heels.h"

#include "engine/render/painter.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/scenic.h"
#include "engine/ui/display.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"

namespace Orvane {

FIELDS(LifeAtHeels, BASE(Gauge))

void LifeAtHeels::Bind(PlayerController& party) { _party = &party; }

Rect LifeAtHeels::OnScreen() const
{
    constexpr float lastOfIt = 0.9f;  // he still blinks, but new red may lie there
    const auto eye = CameraBrain::Main();
    if (!eye || !_party || !_party->Hits().IsHurt(lastOfIt)) return {};
    constexpr float width = 170, height = 28, below = 128;  // there is room for a line between
    const float scale = Display::Current().PixelsPerUnit();
    const Vector3 heels = eye->ToScreen(ShownPlace(_party->Self()));
    return {heels.x - scale * width / 2, heels.y - scale * below, scale * width, scale * height};
}

void LifeAtHeels::Draw(Painter& painter, const Rect& area)
{
    const Rect place = OnScreen();
    if (place.width <= 0) return;
    constexpr float heart = 42;
    const float scale = Display::Current().PixelsPerUnit();
    // Pixels count y from the bottom, the area from the top, so the bar's upper edge is taken from
    // YMax. At 2 pixels per unit, an upper edge at pixel 400 lies 200 units above the area's lower
    // end.
    const Rect bar{area.x + place.x / scale, area.YMax() - place.YMax() / scale, place.width / scale,
                   place.height / scale};
    Gauge::Draw(painter, bar);
    painter.Icon("heart", {bar.x - heart, bar.Center().y - heart / 2, heart, heart});
}

}
