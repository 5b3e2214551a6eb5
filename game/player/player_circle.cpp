#include "game/player/player_circle.h"

#include "engine/scenery/scenery.h"

namespace Orvane {

FIELDS(PlayerCircle, CircleMaterials)

void PlayerCircle::SetCircleColorFromPlayerIndex(int index)
{
    if (index >= 0 && index < static_cast<int>(CircleMaterials.size())) {
        _color = CircleMaterials[static_cast<std::size_t>(index)];
    }
}

void PlayerCircle::DrawMark(Scenery& scenery)
{
    if (IsVisible) scenery.Ring(ShownAt(), 0.66f, 0.09f, _color);
}

}
