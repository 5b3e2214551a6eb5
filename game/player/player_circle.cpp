#include "game/player/player_circle.h"

#include <array>
#include <cmath>
#include <optional>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/world_figure.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(PlayerCircle, CircleMaterials)

namespace {

constexpr float Radius = 0.66f;
constexpr float Width = 0.09f;
const Color Rim{1, 1, 1, 0.95f};
const Color Danger = Color::FromBytes(0xD8, 0x2F, 0x2C);
const Color Outline = Color::FromBytes(34, 48, 79);

// Points down at a place, in units of the design.
void Arrow(Ink& ink, const Vector2& tip, float size, const Color& color)
{
    ink.Area({tip, tip + Vector2{-size, -size * 1.15f}, tip + Vector2{size, -size * 1.15f}}, color);
}

}

void PlayerCircle::SetCircleColorFromPlayerIndex(int index)
{
    if (index >= 0 && index < static_cast<int>(CircleMaterials.size())) {
        _color = CircleMaterials[static_cast<std::size_t>(index)];
    }
}

void PlayerCircle::DrawMark(Scenery& scenery)
{
    if (!IsVisible) return;
    if (IsAlone && WarningArea::IsUnderParty()) return ShowDanger(scenery);
    if (IsOwnInTeam) scenery.Ring(ShownAt(), Radius, 3 * Width, Rim);
    scenery.Ring(ShownAt(), Radius, IsOwnInTeam ? 2 * Width : Width, IsAlone ? Rim : _color);
}

// His own back hides most of the red that he stands on.
void PlayerCircle::ShowDanger(Scenery& scenery) const
{
    constexpr float beat = 0.3f, most = 0.2f;
    const float phase = static_cast<float>(std::fmod(Time().game, static_cast<double>(beat))) / beat;
    const float radius = Radius * (1 + most * 4 * phase * (1 - phase));
    scenery.Ring(ShownAt(), radius, 3.4f * Width, Rim);
    scenery.Ring(ShownAt(), radius, 1.8f * Width, Danger);
}

// It rises around his feet, also before him.
void PlayerCircle::RaiseDanger(Scenery& scenery) const
{
    constexpr int corners = 12;
    constexpr float high = 0.42f, low = 0.55f;  // the height of the rim, and how strong it is where it begins
    const auto at = ShownAt();
    const auto ground = scenery.GroundBelow(at);
    if (!ground) return;
    Ink ink;
    std::vector<Ink::Point> edge;
    std::optional<View::Spot> before;
    for (int i = 0; i <= corners; ++i) {
        const float angle = DegreesToRadians * (180 + 180 * static_cast<float>(i) / corners);
        const Vector3 foot{at.x + Radius * std::cos(angle), *ground, at.z + Radius * std::sin(angle)};
        const auto spot = scenery.Eye()(foot);
        const Vector2 up{0, -high * spot.scale};
        if (before) {
            const Vector2 beforeUp{0, -high * before->scale};
            ink.Area({before->at, before->at + beforeUp, spot.at + up, spot.at}, Danger.WithAlpha(low));
        }
        edge.push_back({spot.at + up, Width * spot.scale, Rim});
        before = spot;
    }
    ink.Line(edge);
    ink.DrawTo(scenery.Paper());
}

void PlayerCircle::ShowStruckHero(Scenery& scenery) const
{
    const auto party = GetInParent<PlayerController>();
    if (!party || !party->IsInitialized() || party->IsRemote() || !party->Hits().IsJustHit()) return;
    const auto hero = GetInParent<Character>();
    if (!hero) return;  // it marks where one throws
    for (const auto& figure : hero->Self().GetAllInChildren<WorldFigure>(false)) {
        figure->Draw(scenery);
    }
}

// What others whirl up would cover the ring's near half, and they themselves the one who looks for himself.
void PlayerCircle::DrawAbove(Scenery& scenery)
{
    ShowStruckHero(scenery);
    if (IsVisible && IsAlone && WarningArea::IsUnderParty()) RaiseDanger(scenery);
    if (!IsVisible || !IsOwnInTeam) return;
    const auto at = ShownAt();
    auto& ink = scenery.Marks();
    if (const auto ground = scenery.GroundBelow(at)) {
        constexpr std::size_t corners = 13;
        std::array<Ink::Point, corners> rim, ring;
        for (std::size_t i = 0; i < corners; ++i) {
            const float angle = DegreesToRadians * (180 + 180 * static_cast<float>(i) / (corners - 1));
            const auto spot =
                scenery.Eye()(Vector3{at.x + Radius * std::cos(angle), *ground, at.z + Radius * std::sin(angle)});
            rim[i] = {spot.at, 3 * Width * spot.scale, Rim};
            ring[i] = {spot.at, 2 * Width * spot.scale, _color};
        }
        ink.Line(rim);
        ink.Line(ring);
    }
    constexpr float overHead = 2.2f;
    const auto spot = scenery.Eye()(at + Vector3{0, overHead, 0});
    const float size = 0.24f * spot.scale;
    Arrow(ink, spot.at + Vector2{0, 0.1f * spot.scale}, size * 1.55f, Outline);
    Arrow(ink, spot.at + Vector2{0, 0.055f * spot.scale}, size * 1.3f, Rim);
    Arrow(ink, spot.at, size, _color);
    ink.DrawTo(scenery.Paper());
}

}
