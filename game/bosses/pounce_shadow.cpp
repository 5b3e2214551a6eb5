/*
 * Draws the mark on the ground where something will land, from the moment Grow places it and
 * switches it on. The progress is not stored: DrawMark works it out from the game time since Grow.
 * DrawMark fills the shape and DrawAbove draws its rim on another layer; both go round the same
 * Edge about the same Middle, so they fit each other. Edge gives offsets in world units, which are
 * then turned into spots on the screen, and points without a spot are left out.
 */
#include "game/bosses/pounce_shadow.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/run/warning_area.h"

namespace Orvane {

namespace {

constexpr int Corners = 48;
constexpr float Ahead = 1.25f;  // it is longer than broad
constexpr Color Heavy{0.1f, 0.14f, 0.36f, 1};

}

FIELDS(PounceShadow, Eyes, Least, IsKing)

void PounceShadow::Grow(const Vector3& at, float width, float seconds, float redTime)
{
    Place().SetWorldPosition(at);
    _half = width / 2;
    _seconds = seconds;
    // Kept as a share of the whole time: with 2 seconds and a redTime of 0.5 it is 0.75, so the
    // red begins after 1.5 seconds. The time divides here and in DrawMark, so it has to be above
    // zero.
    _red = 1 - redTime / seconds;
    _since = Time().game;
    SortingOrder = 8;  // over the red
    Self().SetActive(true);
}

// Pushes the shape away if its near rim would lie before SeenFrom. Edge reaches back by Ahead *
// _half, so with a width of 4 the middle stays at least 2.5 beyond that line.
Vector3 PounceShadow::Middle() const
{
    Vector3 middle = ShownAt();
    middle.z = std::max(middle.z, WarningArea::SeenFrom() + Ahead * _half);  // beside whoever runs there
    return middle;
}

// Nearly a square: whoever stands anywhere on a lane that he strikes stands in it.
Vector3 PounceShadow::Edge(float angle) const
{
    // The eyes are two bumps on the rim, at 64 and 116 degrees. With Eyes at 0.3 the radius there
    // is 1.3 times as long; straight ahead, at 90, hardly 2 percent of the bump's height is left,
    // which parts them.
    constexpr float apart = 26, wide = 13;  // degrees, from straight ahead
    const float fromEye = (std::abs(angle - 90) - apart) / wide;
    const float across = std::cos(angle * DegreesToRadians), along = std::sin(angle * DegreesToRadians);
    // The sixth powers make the square with round corners: the factor is 1 along the axes and
    // about 1.26 at 45 degrees. The sum can't be zero, as sine and cosine are never zero together.
    const float corner = std::pow(std::pow(std::abs(across), 6.0f) + std::pow(std::abs(along), 6.0f), -1 / 6.0f);
    const float radius = _half * corner * (1 + Eyes * std::exp(-fromEye * fromEye));
    return {radius * across, 0, Ahead * radius * along};
}

void PounceShadow::DrawMark(Scenery& scenery)
{
    const float share = Clamp01(static_cast<float>(Time().game - _since) / _seconds);
    const float inside = Lerp(Least, 1, share);
    const Vector3 middle = Middle();
    std::vector<Vector2> outline, grown;
    const auto add = [&](const Vector3& edge) {
        const auto spot = scenery.SpotOnGround(middle.x + edge.x, middle.z + edge.z);
        if (!spot) return;
        outline.push_back(spot->at);
        const auto within = scenery.SpotOnGround(middle.x + inside * edge.x, middle.z + inside * edge.z);
        if (within) grown.push_back(within->at);
    };
    // The middle comes first, then 49 rim points 7.5 degrees apart, the last on the first so that
    // the shape closes.
    add({});
    for (int i = 0; i <= Corners; ++i) add(Edge(360.0f * static_cast<float>(i) / Corners));
    if (_invites) {
        constexpr Color light{1, 0.96f, 0.78f, 0.5f};
        return scenery.Marks().Area(outline, light);
    }
    if (IsKing) {
        // Once the ground is red his shadow gets thinner and the growing part is left out, but the
        // face is still drawn.
        const bool isRed = share >= _red;  // and has to be seen as that
        scenery.Marks().Area(outline, Heavy.WithAlpha(isRed ? 0.3f : 0.75f));
        if (!isRed) scenery.Marks().Area(grown, Heavy.WithAlpha(0.5f));
        return DrawFace(scenery, middle);
    }
    const float dark = share < _red ? 0.45f + 0.25f * share : 0.22f;  // what stands on the red has to be read
    scenery.Marks().Area(outline, {0.05f, 0.07f, 0.2f, 0.3f * dark});
    scenery.Marks().Area(grown, {0.05f, 0.07f, 0.2f, dark});
}

// Somebody comes there, and it's no good to wait for him. Heavy eyes, and the corners of his mouth hang down.
void PounceShadow::DrawFace(Scenery& scenery, const Vector3& middle) const
{
    constexpr Color pale{0.86f, 0.91f, 1, 0.95f};
    // Places and sizes are shares of _half, so the face grows with the width. From 180 to 360
    // degrees one gets the near half of an ellipse, flat on top like an eye under its lid; from 0
    // to 180 the far half, which is the arch of the mouth.
    const auto area = [&](float across, float along, float wide, float high, float from, float to, const Color& color) {
        constexpr int steps = 16;
        std::vector<Vector2> shape;
        for (int i = 0; i <= steps; ++i) {
            const float angle = DegreesToRadians * Lerp(from, to, static_cast<float>(i) / steps);
            const auto spot = scenery.SpotOnGround(middle.x + _half * (across + wide * std::cos(angle)),
                                                   middle.z + Ahead * _half * (along + high * std::sin(angle)));
            if (spot) shape.push_back(spot->at);
        }
        scenery.Marks().Area(shape, color);
    };
    for (const float side : {-1.0f, 1.0f}) {
        area(0.36f * side, 0.2f, 0.24f, 0.4f, 180, 360, pale);
        area(0.36f * side, 0.2f, 0.11f, 0.24f, 180, 360, Heavy);
    }
    area(0, -0.6f, 0.26f, 0.24f, 0, 180, pale);
}

// The rim doesn't depend on the time or on _invites: it is there in full from the first moment,
// for a light as well.
void PounceShadow::DrawAbove(Scenery& scenery)
{
    constexpr Color light{0.97f, 0.98f, 1, 0.95f};  // the evening is as dark as he
    const Color color = IsKing ? Heavy : light;     // whose face is light
    const Vector3 middle = Middle();
    std::vector<Ink::Point> rim;
    for (int i = 0; i <= Corners; ++i) {
        const Vector3 edge = Edge(360.0f * static_cast<float>(i) / Corners);
        const auto spot = scenery.SpotOnGround(middle.x + edge.x, middle.z + edge.z);
        if (spot) rim.push_back({spot->at, 0.1f * spot->scale, color});
    }
    Ink ink;
    ink.Line(rim);
    ink.DrawTo(scenery.Paper());
}

}
