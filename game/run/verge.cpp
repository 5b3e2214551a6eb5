#include "game/run/verge.h"

#include <optional>

#include "engine/app/content.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "engine/render/drawings_ahead.h"
#include "engine/scenery/world_sprite.h"
#include "game/run/layer.h"

namespace Orvane {

using Plant = Verge::Plant;
using Plants = Verge::Plants;
FIELDS(Plant, Picture, Share, Aside, Size, Shadow)
FIELDS(Plants, Arch, Lamp, All)
FIELDS(Verge, Kind, Without, IsRoad, Length, Spacing, Distance, Seed)

namespace {

constexpr float LanesEdge = 2.985f;  // just inside the ground that carries all lanes, beside what stands on it

// How much higher than this point the ground lies; none where there is a gap.
std::optional<float> GroundAt(const Vector3& at)
{
    constexpr float above = 5, half = 0.01f;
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
    const auto& plants = Settings<Plants>("Verges/" + (Kind.empty() ? "prairie" : Kind));
    auto& drawings = DrawingsAhead::Current();  // also of what comes later
    for (const auto& plant : plants.All) drawings.Picture(plant.Picture);
    drawings.Picture(plants.Arch.Picture);
    drawings.Picture(plants.Lamp.Picture);
    if (IsRoad) LightRoad(plants);
    Grow(plants);
}

void Verge::LightRoad(const Plants& plants)
{
    constexpr float archAt = 4, firstLamp = 14, betweenLamps = 24, besideRoad = 3.5f;
    if (const auto arch = PutUp(plants.Arch, 0, 0, archAt)) arch->tag = "Arch";
    float side = 1;
    for (float z = firstLamp; z < Length; z += betweenLamps, side = -side) {
        PutUp(plants.Lamp, side * besideRoad, side * LanesEdge, z);
    }
}

void Verge::Grow(const Plants& plants)
{
    RandomSource random(static_cast<std::uint64_t>(Seed));
    for (float z = Spacing / 2; z < Length; z += Spacing) {
        for (const float side : {-1.0f, 1.0f}) {
            float drawn = random.Value();
            const float shift = random.Range(-0.4f, 0.4f) * Spacing, aside = random.Range(0.0f, 0.25f);
            const bool isFlipped = random.Value() < 0.5f;
            for (const auto& plant : plants.All) {
                if ((drawn -= plant.Share) >= 0) continue;
                if (plant.Picture == Without) break;
                PutUp(plant, side * (Distance + aside + plant.Aside), side * LanesEdge, z + shift, isFlipped);
                break;
            }
        }
    }
}

// Only beside ground, and as high.
Ref<Entity> Verge::PutUp(const Plant& plant, float x, float groundX, float z, bool isFlipped)
{
    const auto ground = GroundAt(Place().WorldPosition() + Vector3(groundX, 0, z));
    if (!ground || plant.Picture.empty()) return {};
    auto& entity = World::Current().NewEntity(plant.Picture, &Self());
    entity.place.position = {x, *ground, z};
    const auto sprite = entity.Add<WorldSprite>();
    sprite->Picture = plant.Picture;
    sprite->Size = plant.Size;
    sprite->Shadow = plant.Shadow;
    sprite->Flip = isFlipped;
    return &entity;
}

}
