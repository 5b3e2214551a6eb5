/*
 * Moves the middle of a rope in a circle by its age and draws the rope as a curve between two
 * hands. OnUpdate sets the middle, and Draw reads it together with the parent's place, so the rope
 * needs a parent.
 */
#include "game/bosses/skipping_rope.h"

#include <cmath>
#include <numbers>

#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"

namespace Orvane {

FIELDS(SkippingRope, FeetTime, TurnTime, Reach, Height, Width, Hands, Color)

// It lies before or behind the hero as its middle does.
void SkippingRope::OnUpdate()
{
    _age += Time().delta;
    // The angle is 0 when the rope is at the feet. With 1.5 s until then and 2 s for a turn, it is
    // at its highest at 0.5 s and ahead at half its height at 1 s.
    const float turn = 2 * std::numbers::pi_v<float> * (_age - FeetTime) / TurnTime;
    _middle = {0, Height / 2 * (1 - std::cos(turn)), -Reach * std::sin(turn)};
    Place().SetWorldPosition({0, 0, _middle.z});
}

// The next turn, if there is one, is another rope's.
void SkippingRope::Draw(Scenery& scenery)
{
    if (_age > FeetTime + 0.3f * TurnTime) return;
    constexpr int parts = 24;
    constexpr float thick = 0.34f, rim = 0.08f;
    const Vector3 holder = ShownPlace(*Self().Parent());
    constexpr auto outline = engine::Color::FromBytes(0x22, 0x30, 0x4F);
    const float ground = scenery.GroundBelow({0, 0, 0}).value_or(0);
    Ink ink;
    for (const auto& [width, color] : {std::pair(thick + rim, outline), std::pair(thick - rim, Color)}) {
        Ink::Point points[parts + 1];
        for (int i = 0; i <= parts; ++i) {
            // The hang is 1 in the middle and 0 at the hands; the high power keeps the rope wide,
            // with 0.91 still left halfway out.
            const float side = 2.0f * static_cast<float>(i) / parts - 1, hang = 1 - std::pow(std::abs(side), 3.4f);
            const Vector3 hand{holder.x + side * std::lerp(Hands.x, Width, hang), Hands.y, holder.z + Hands.z};
            const Vector3 at{hand.x, ground + std::lerp(hand.y, _middle.y + 0.1f, hang),
                             std::lerp(hand.z, _middle.z, hang)};
            const auto spot = scenery.Eye()(at);
            points[i] = {spot.at, width * spot.scale, color};
        }
        ink.Line(points);
    }
    ink.DrawTo(scenery.Paper());
}

}
