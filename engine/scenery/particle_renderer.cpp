#include "engine/scenery/particle_renderer.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/object/entity.h"
#include "engine/render/drawings_ahead.h"
#include "engine/scenery/scenery.h"

namespace engine {

FIELDS(ParticleRenderer, Pictures, Color, Size, LastSize, Length, Spin, IsUpright, Drift, Glows, IsAbove, SortingOrder)

void ParticleRenderer::Draw(Scenery& scenery)
{
    if (!IsAbove) DrawOnes(scenery);
}
void ParticleRenderer::DrawAbove(Scenery& scenery)
{
    if (IsAbove) DrawOnes(scenery);
}

void ParticleRenderer::DrawOnes(Scenery& scenery) const
{
    const auto system = System();
    if (!system) return;
    const float scale = Place().WorldScale().x;
    Ink sparks;
    for (const auto& one : system->All()) {
        const float share = one.Share(), size = scale * LerpUnclamped(Size, LastSize, share);
        // They slow down on their way.
        const Vector3 at = one.home + Vector3(one.at * (scale * (1 - 0.5f * share))) + Drift * one.age;
        const float alpha = Color.a * std::min(1.0f, 3 * (1 - share));
        if (Pictures.empty()) {
            const auto spot = scenery.Eye()(at);
            const float half = size * spot.scale / 2, high = half * Length;
            sparks.Area({spot.at + Vector2{0, -high}, spot.at + Vector2{half, 0}, spot.at + Vector2{0, high},
                         spot.at + Vector2{-half, 0}},
                        Color.WithAlpha(alpha));
            continue;
        }
        const auto index = static_cast<std::size_t>(_only >= 0 ? _only : one.number) % Pictures.size();
        scenery.Picture(Pictures[index], at,
                        {.size = size,
                         .turn = (IsUpright ? 0 : one.turn) + Spin * one.age,
                         .alpha = alpha,
                         .pivot = {0.5f, 0.5f},
                         .tint = Color.WithAlpha(1),
                         .glows = Glows});
    }
    sparks.DrawTo(scenery.Paper());
}

void ParticleRenderer::MakeDrawings() const
{
    for (const auto& picture : Pictures) DrawingsAhead::Current().Picture(picture);
}

}
