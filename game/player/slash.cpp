#include "game/player/slash.h"

#include <cmath>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/render/drawings_ahead.h"
#include "engine/render/ink.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"

namespace Orvane {

FIELDS(Slash, From, To, Radius, Width, GoesOutwards, Tool)

namespace {

constexpr float LifeTime = 0.16f;
constexpr int Steps = 14;

}

// It stands still with the hero, on whom it has met.
void Slash::OnUpdate()
{
    const auto hero = GetInParent<Character>();
    if (!hero || !hero->Weight().IsStopped()) _age += Time().delta;
}

// What he strikes with is seen while he does. On the way he has both hands free.
void Slash::DrawTool(Scenery& scenery, float side) const
{
    if (Tool.empty()) return;
    constexpr float fromMiddle = 0.45f, upright = 90;
    const float angle = Lerp(From, To, Clamp01(1.4f * _age / LifeTime)), turn = angle * DegreesToRadians;
    const Vector3 hand{side * fromMiddle * std::cos(turn), fromMiddle * std::sin(turn), 0};
    scenery.Picture(Tool, ShownAt() + hand, {.turn = side * (upright - angle), .glows = true});
}

void Slash::MakeDrawings() const
{
    if (!Tool.empty()) DrawingsAhead::Current().Picture(Tool);
}

void Slash::Draw(Scenery& scenery)
{
    constexpr float swingsOut = 0.07f;
    if (_age >= LifeTime + swingsOut) return;
    const float drawn = Clamp01(2.5f * _age / LifeTime), fade = Clamp01(3 * (1 - _age / LifeTime));
    const auto spot = scenery.Eye()(ShownAt());
    const float side = GoesOutwards && ShownAt().x < 0 ? -1.0f : 1.0f;
    std::vector<Ink::Point> trace;
    for (int i = 0; i <= Steps; ++i) {
        const float share = static_cast<float>(i) / Steps,
                    angle = (From + (To - From) * share * drawn) * DegreesToRadians;
        const float width = Radius * Width * std::sin(2.83f * std::sqrt(share));
        const Vector2 way{side * std::cos(angle), -0.8f * std::sin(angle)};
        trace.push_back({spot.at + way * ((Radius - width / 2) * spot.scale),
                         width * spot.scale,
                         {1, 1, 0.94f, 0.9f * share * fade}});
    }
    Ink ink;
    ink.Line(trace);
    if (_age < LifeTime) ink.DrawTo(scenery.Paper());
    DrawTool(scenery, side);
}

}
