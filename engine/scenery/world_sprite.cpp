#include "engine/scenery/world_sprite.h"

#include <cmath>

#include "engine/core/numbers.h"
#include "engine/object/entity.h"
#include "engine/render/drawings_ahead.h"
#include "engine/scenery/scenery.h"

namespace engine {

FIELDS(WorldSprite, Picture, Pictures, Size, Color, Shadow, Flip, Glows, Centered, SortingOrder)

void WorldSprite::DrawMark(Scenery& scenery)
{
    if (Shadow > 0) scenery.Shadow(ShownAt(), Shadow);
}

namespace {

// Paper turns about the eye's axis alone.
float TurnOf(const Quaternion& rotation)
{
    return rotation.z == 0 ? 0 : -2 * std::atan2(rotation.z, rotation.w) / DegreesToRadians;
}

}

void WorldSprite::Draw(Scenery& scenery)
{
    if (Picture.empty()) return;
    scenery.Picture(Picture, ShownAt(),
                    {.size = Size,
                     .flip = Flip,
                     .turn = TurnOf(Place().rotation),
                     .stretch = {Place().scale.x, Place().scale.y},
                     .alpha = Color.a,
                     .pivot = {0.5f, Centered ? 0.5f : 1.0f},
                     .tint = Color.WithAlpha(1),
                     .glows = Glows});
}

void WorldSprite::MakeDrawings() const
{
    DrawingsAhead::Current().Picture(Picture);
    for (const auto& each : Pictures) DrawingsAhead::Current().Picture(each);
}

}
