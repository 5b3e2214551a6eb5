#include "game/ingame/character_icon.h"

#include <array>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/render/ink.h"
#include "engine/render/painter.h"
#include "engine/render/theme.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(CharacterIcon, BASE(Graphic), HasCharge, RingColor)

namespace {

// Within its picture the face fills this circle; the hat reaches beyond it.
constexpr Rect Picture{-110, -170, 220, 260};
constexpr float FaceRadius = 86;
constexpr const char* Strong = "run/strong.svg";
constexpr engine::Color RestingTint{0.56f, 0.62f, 0.76f, 1};

// Clockwise from the top; 1 is the whole circle.
void Arc(Ink& ink, Vector2 middle, float radius, float share, float width, engine::Color color)
{
    constexpr int steps = 40;
    const int count = std::max(2, static_cast<int>(std::ceil(steps * share)));
    std::array<Ink::Point, steps + 1> points;
    for (int i = 0; i <= count; ++i) {
        const float angle = 360 * DegreesToRadians * share * static_cast<float>(i) / static_cast<float>(count);
        points[static_cast<std::size_t>(i)] = {middle + Vector2{std::sin(angle), -std::cos(angle)} * radius, width,
                                               color};
    }
    ink.Line(std::span(points).first(static_cast<std::size_t>(count) + 1));
}

// Short strokes around a charged ring, which breathe: now!
void Rays(Ink& ink, Vector2 middle, float radius, engine::Color color)
{
    constexpr int count = 12;
    const float breath = 3 * std::sin(static_cast<float>(Time().real) * 5);
    for (int i = 0; i < count; ++i) {
        const float angle = 360 * DegreesToRadians * (static_cast<float>(i) + 0.5f) / count;
        const Vector2 way{std::sin(angle), -std::cos(angle)};
        ink.Line({{middle + way * (radius + 4), 5, color}, {middle + way * (radius + 13 + breath), 2, color}});
    }
}

// A golden ring that runs outwards, and the band itself bright for as long.
void Burst(Ink& ink, Vector2 middle, float radius, float band, float age)
{
    constexpr float reach = 34;
    const float left = 1 - age;
    Arc(ink, middle, radius, 1, band + 6, engine::Color::White.WithAlpha(left));
    Arc(ink, middle, radius + reach * age, 1, 4 + 14 * left, Theme::Instance().ColorOf("gold").WithAlpha(left));
}

// Up and larger, and back.
void Leap(Painter& painter, Vector2 middle, float age)
{
    constexpr float high = 26, larger = 0.2f;
    const float way = 4 * age * (1 - age);
    painter.Move(middle - Vector2{0, high * way});
    painter.Scale({1 + larger * way, 1 + larger * way});
    painter.Move({-middle.x, -middle.y});
}

// A wide ring that beats, and the arrow that shields show to whoever is strong.
void Praise(Painter& painter, Vector2 middle, float outer)
{
    const float beat = 5 * std::abs(std::sin(static_cast<float>(Time().real) * 7)), radius = outer + 6 + beat;
    Ink ink;
    Arc(ink, middle, radius, 1, 20, engine::Color::White);
    Arc(ink, middle, radius, 1, 12, Theme::Instance().ColorOf("green"));
    ink.DrawTo(painter);
    const float size = 52 + beat;
    const Vector2 sign = middle + Vector2{0.7f, -0.8f} * outer;
    painter.Picture(Strong, {sign.x - size / 2, sign.y - size / 2, size, size}, Fit::Stretch, engine::Color::White);
}

}

void CharacterIcon::Flash() { _flashed = Time().real; }

void CharacterIcon::ChangeIcon(const std::string& characterID) { _picture = "run/" + characterID + "_face.svg"; }

void CharacterIcon::Draw(Painter& painter, const Rect& area)
{
    if (_picture.empty()) return;
    const auto& theme = Theme::Instance();
    const float outer = area.width / 2, band = HasCharge ? outer * 0.12f : outer * 0.08f, radius = outer - band / 2 - 3;
    const Vector2 middle = area.Center();
    constexpr float flash = 0.7f;
    const auto age = static_cast<float>(Time().real - _flashed) / flash;
    const bool flashes = _flashed >= 0 && age < 1;
    const auto scope = painter.Keep();
    if (flashes) Leap(painter, middle, age);
    Ink ink;
    const bool isCharged = HasCharge && _charge >= 1 && _canFire;
    if (isCharged && _reaches) Rays(ink, middle, outer, theme.ColorOf("gold"));
    Arc(ink, middle, radius, 1, band + 7, theme.ColorOf("ink"));
    Arc(ink, middle, radius, 1, band, theme.ColorOf(isCharged ? "gold" : HasCharge ? "soft-ink" : RingColor));
    // What fills up is narrower, so that nobody takes the last hair before the end for a full ring.
    if (HasCharge && !isCharged && _charge > 0) Arc(ink, middle, radius, _charge, band * 0.45f, theme.ColorOf("water"));
    if (flashes) Burst(ink, middle, radius, band, age);
    ink.DrawTo(painter);

    const float scale = (radius - band / 2) / FaceRadius;
    const Vector2 corner = middle + Picture.Position() * scale;
    painter.Picture(_picture, {corner.x, corner.y, Picture.width * scale, Picture.height * scale}, Fit::Stretch,
                    _isResting ? RestingTint : engine::Color::White);
    if (_suits) Praise(painter, middle, outer);
}

}
