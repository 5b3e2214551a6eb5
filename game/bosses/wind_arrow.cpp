/*
 * Lays an arrow flat on the ground, each corner projected by itself so that it follows the
 * perspective, and lets it sway along its own length with game time.
 */
#include <array>
#include <cmath>
#include <optional>
#include <vector>

#include "engine/render/ink.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// Lies across the lanes and shows where a wind from the side blows everybody.
class WindArrow final : public Scenic {
private:
    void DrawMark(Scenery& scenery) override;

    int Way = 1;          // 1 to the right, -1 to the left
    float Length = 5.4f;  // nearly all lanes
};

FIELDS(WindArrow, Way, Length, SortingOrder)

void WindArrow::DrawMark(Scenery& scenery)
{
    constexpr float shaft = 1.05f, head = 2.6f, point = 2, drift = 0.35f, border = 0.16f;
    constexpr Color paper{0.91f, 1, 0.98f, 0.92f}, edge{0.13f, 0.19f, 0.31f, 1};
    const Vector3 middle = ShownAt();
    // Wrapped while still a double, since a float would lose the fine steps late in a long game.
    const float moved = drift * std::sin(static_cast<float>(std::fmod(Time().game, 1000.0)) * 9);
    // At rest a Length of 5.4 gives -2.7, 0.7 and 2.7; all three shift alike, so the shape keeps
    // its size.
    const float tail = -Length / 2 + moved, neck = Length / 2 - point + moved, tip = Length / 2 + moved;
    const std::array<Vector2, 7> corners{
        {{tail, -shaft}, {neck, -shaft}, {neck, -head}, {tip, 0}, {neck, head}, {neck, shaft}, {tail, shaft}}};
    std::array<Vector2, 7> seen;
    std::vector<Ink::Point> outline;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        // Way mirrors only x; a corner's second number is depth along the road.
        const auto spot =
            scenery.SpotOnGround(middle.x + static_cast<float>(Way) * corners[i].x, middle.z + corners[i].y);
        // Nothing is painted before all seven are found, so no half arrow appears.
        if (!spot) return;  // over a gap
        seen[i] = spot->at;
        outline.push_back({spot->at, border * spot->scale, edge});
    }
    auto& ink = scenery.Marks();
    // The shaft's four corners, then the head's three.
    ink.Area({seen[0], seen[1], seen[5], seen[6]}, paper);
    ink.Area({seen[2], seen[3], seen[4]}, paper);
    ink.Line(outline, true);
}

}
