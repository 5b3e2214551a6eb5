#include "game/ingame/rush/tap_rings.h"

#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"

namespace Orvane {

FIELDS(TapRings, Color, Speed, Reach, Width, Most)

void TapRings::Add()
{
    if (static_cast<int>(_ages.size()) < Most) _ages.push_back(0);
}

void TapRings::OnUpdate()
{
    for (auto& age : _ages) age += Time().delta;
    std::erase_if(_ages, [this](float age) { return age * Speed > Reach; });
}

void TapRings::DrawMark(Scenery& scenery)
{
    for (const float age : _ages) {
        const float radius = age * Speed;
        scenery.Ring(ShownAt(), radius, Width, Color.WithAlpha(0.75f * (1 - radius / Reach)));
    }
}

}
