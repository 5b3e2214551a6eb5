#include "engine/scenery/environment.h"

#include "engine/app/engine.h"
#include "engine/core/numbers.h"

namespace engine {

FIELDS(DirectionalLight, Color)
FIELDS(WorldBendController, HorizontalSize, HorizontalOffset, VerticalSize, VerticalOffset)

Environment& Environment::Current() { return Own<Environment>(); }

Air Air::OfScene()
{
    const auto& environment = Environment::Current();
    Air air{
        .Light = {.fog = environment.FogColor, .density = environment.FogDensity, .clouds = environment.AmbientColor}};
    const auto suns = World::Current().FindAll<DirectionalLight>(false);
    if (!suns.empty()) air.Light.color = suns.front()->Color;
    const auto bends = World::Current().FindAll<WorldBendController>(false);
    if (!bends.empty()) {
        const auto& bend = *bends.front();
        air.Bend = {bend.HorizontalSize, bend.HorizontalOffset, bend.VerticalSize, bend.VerticalOffset};
    }
    return air;
}

Air Lerp(const Air& from, const Air& to, float share)
{
    return {{Lerp(from.Light.color, to.Light.color, share), Lerp(from.Light.fog, to.Light.fog, share),
             Lerp(from.Light.density, to.Light.density, share), Lerp(from.Light.clouds, to.Light.clouds, share)},
            {Lerp(from.Bend.across, to.Bend.across, share), Lerp(from.Bend.acrossFrom, to.Bend.acrossFrom, share),
             Lerp(from.Bend.down, to.Bend.down, share), Lerp(from.Bend.downFrom, to.Bend.downFrom, share)}};
}

}
