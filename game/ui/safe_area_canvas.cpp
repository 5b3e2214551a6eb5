/*
 * Turns the safe area from pixels into anchors, and does so again only when the area has changed.
 */
#include "game/ui/safe_area_canvas.h"

#include "engine/ui/display.h"
#include "engine/ui/rectangle.h"

namespace Orvane {

FIELDS(SafeAreaCanvas, Backdrop)

void SafeAreaCanvas::OnUpdate()
{
    const auto& display = Display::Current();
    const Rect area = display.SafeArea();
    if (area == _lastSafeArea) return;
    _lastSafeArea = area;
    const Vector2 screen = display.Pixels();
    const Vector2 lower{area.x / screen.x, area.y / screen.y}, upper{area.XMax() / screen.x, area.YMax() / screen.y};
    Get<Rectangle>()->SetAnchors(lower, upper);
    if (!Backdrop) return;
    const Vector2 size = upper - lower;
    // These anchors are fractions of this object, so the screen's edges lie outside 0 to 1: with
    // lower.x 0.1 and upper.x 0.9 they become -0.125 and 1.125.
    Backdrop->Get<Rectangle>()->SetAnchors({-lower.x / size.x, -lower.y / size.y},
                                           {(1 - lower.x) / size.x, (1 - lower.y) / size.y});
}

}
