#include "game/run/objects/turning_sprite.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(TurningSprite, Picture, Size, Shadow, SortingOrder)

namespace {

constexpr double TurnTime = 1.6;   // seconds
constexpr float Lateness = 0.4f;   // radians for each unit of the course
constexpr float Thickness = 0.2f;  // as one sees it from its edge
constexpr float Tau = 6.28318531f;

// One that the party has missed soon fades: it would fly through the hero's head, as if he had it.
float Left(float z)
{
    constexpr float from = 0.35f, fade = 0.5f;
    const auto run = RunCoordinator::TryInstance();
    const auto party = run ? run->MyPlayer() : Ref<PlayerController>();
    return party ? Clamp(1 - (party->Place().WorldPosition().z - z - from) / fade, 0.0f, 1.0f) : 1;
}

}

void TurningSprite::DrawMark(Scenery& scenery)
{
    if (Shadow > 0 && Left(ShownAt().z) > 0) scenery.Shadow(ShownAt(), Shadow);
}

void TurningSprite::Draw(Scenery& scenery)
{
    const float alpha = Left(ShownAt().z);
    if (alpha <= 0) return;
    const float turned = static_cast<float>(std::fmod(Time().game, TurnTime) / TurnTime) * Tau;
    const float width = std::abs(std::cos(turned + Place().position.z * Lateness));
    scenery.Picture(Picture, ShownAt(),
                    {.size = Size,
                     .stretch = {std::max(Thickness, width), 1},
                     .alpha = alpha,
                     .pivot = {0.5f, 0.5f},
                     .glows = true});
}

void TurningSprite::MakeDrawings() const { DrawingsAhead::Current().Picture(Picture); }

}
