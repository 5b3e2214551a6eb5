#include "game/run/verge.h"

#include <optional>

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

// How much higher than this point the ground lies; none where there is a gap.
std::optional<float> GroundAt(const Vector3& at)
{
    constexpr float above = 1, half = 0.05f;
    const auto probe = Shape::Of(at + Vector3::Up * above, {half, half, half});
    const auto hits = Physics::Instance().Cast(probe, -Vector3::Up, 2 * above, LayerBit(Layer::Ground));
    if (hits.empty()) return std::nullopt;
    return above - half - hits.front().distance;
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
            const auto ground = GroundAt(Place().WorldPosition() + Vector3(side * LanesEdge, 0, z));
            if (!ground) continue;
            for (const auto& plant : plants) {
                if ((drawn -= plant.Share) >= 0) continue;
                auto& entity = World::Current().NewEntity(plant.Picture, &Self());
                entity.place.position = {side * (Distance + aside + plant.Aside), *ground, z + shift};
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
