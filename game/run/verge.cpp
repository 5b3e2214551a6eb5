#include "game/run/verge.h"

#include "engine/app/content.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "engine/scenery/world_sprite.h"
#include "game/run/layer.h"

namespace Orvane {

using Plant = Verge::Plant;
using Plants = Verge::Plants;
FIELDS(Plant, Picture, Share, Aside, Size, Shadow)
FIELDS(Plants, All)
FIELDS(Verge, Kind, Length, Spacing, Distance, Seed)

namespace {

constexpr float LanesEdge = 2.9f;  // just inside the ground that carries all lanes

bool HasGround(const Vector3& at)
{
    const auto probe = Shape::Of(at, {0.05f, 0.4f, 0.05f});
    return !Physics::Instance().Overlap(probe, LayerBit(Layer::Ground)).empty();
}

}

void Verge::SettleIn(const std::string& place)
{
    if (Kind.empty()) Kind = place;
}

void Verge::OnStart()
{
    const auto& plants = Settings<Plants>("Verges/" + (Kind.empty() ? "prairie" : Kind)).All;
    RandomSource random(static_cast<std::uint64_t>(Seed));
    for (float z = Spacing / 2; z < Length; z += Spacing) {
        for (const float side : {-1.0f, 1.0f}) {
            float drawn = random.Value();
            const float shift = random.Range(-0.4f, 0.4f) * Spacing, aside = random.Range(0.0f, 0.25f);
            const bool isFlipped = random.Value() < 0.5f;
            if (!HasGround(Place().WorldPosition() + Vector3(side * LanesEdge, 0, z))) continue;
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
