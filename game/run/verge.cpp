#include "game/run/verge.h"

#include "engine/app/content.h"
#include "engine/core/random.h"
#include "engine/scenery/world_sprite.h"

namespace Orvane {

using Plant = Verge::Plant;
using Plants = Verge::Plants;
FIELDS(Plant, Picture, Share, Aside, Size, Shadow)
FIELDS(Plants, All)
FIELDS(Verge, Kind, Length, Spacing, Distance, Seed)

void Verge::OnCreate()
{
    const auto& plants = Settings<Plants>("Verges/" + Kind).All;
    RandomSource random(static_cast<std::uint64_t>(Seed));
    for (float z = Spacing / 2; z < Length; z += Spacing) {
        for (const float side : {-1.0f, 1.0f}) {
            float drawn = random.Value();
            const float shift = random.Range(-0.4f, 0.4f) * Spacing, aside = random.Range(0.0f, 0.25f);
            const bool isFlipped = random.Value() < 0.5f;
            for (const auto& plant : plants) {
                if ((drawn -= plant.Share) >= 0) continue;
                auto& entity = World::Current().NewEntity(plant.Picture, &Self());
                entity.place.position = {side * (Distance + aside + plant.Aside), 0, z + shift};
                const auto sprite = entity.Add<WorldSprite>();
                sprite->Picture = plant.Picture;
                sprite->Size = plant.Size;
                sprite->Shadow = plant.Shadow;
                sprite->Flip = isFlipped;
                break;
            }
        }
    }
}

}
