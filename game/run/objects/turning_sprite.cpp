#include "game/run/objects/turning_sprite.h"

#include <algorithm>
#include <cmath>

#include "engine/object/entity.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"

namespace Orvane {

FIELDS(TurningSprite, Picture, Size, Shadow, SortingOrder)

namespace {

constexpr double TurnTime = 1.6;   // seconds
constexpr float Lateness = 0.4f;   // radians for each unit of the course
constexpr float Thickness = 0.2f;  // as one sees it from its edge
constexpr float Tau = 6.28318531f;

}

void TurningSprite::DrawMark(Scenery& scenery)
{
    if (Shadow > 0) scenery.Shadow(ShownAt(), Shadow);
}

void TurningSprite::Draw(Scenery& scenery)
{
    const float turned = static_cast<float>(std::fmod(Time().game, TurnTime) / TurnTime) * Tau;
    const float width = std::abs(std::cos(turned + Place().position.z * Lateness));
    scenery.Picture(Picture, ShownAt(),
                    {.size = Size, .stretch = {std::max(Thickness, width), 1}, .pivot = {0.5f, 0.5f}, .glows = true});
}

void TurningSprite::MakeDrawings() const { DrawingsAhead::Current().Picture(Picture); }

}
