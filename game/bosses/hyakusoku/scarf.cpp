#include <algorithm>
#include <cmath>

#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/attacks/marked_attack.h"

namespace Orvane {

// Wool on the ground, row after row, as on the needles of ヒャクソク. Once its ball has rolled past everybody it is a
// soft scarf that one likes to step on, if others come now. Else it is pulled along after its ball: green is where one
// shall go.
class Scarf final : public Beam {
public:
    void DrawMark(Scenery& scenery) override;

private:
    void OnUpdate() override;
    bool HasRolledPast() const { return ShownAt().z <= Last_Seen + 0.1f; }
    void DrawStitches(Scenery& scenery) const;
    void DrawLying(Scenery& scenery) const;

    engine::Color Stitches{1, 1, 1, 1};
    engine::Color Lying{1, 1, 1, 1};
    engine::Color Bands{1, 1, 1, 1};  // across it,
    engine::Color Rim{1, 1, 1, 1};    // and beside it
    float _pulled = 0;                // the share of it that is gone
};

FIELDS(Scarf, BASE(Beam), Stitches, Lying, Bands, Rim)

void Scarf::OnUpdate()
{
    constexpr float quick = 0.2f;
    if (IsRefuge || !HasRolledPast()) return;
    _pulled = std::min(1.0f, _pulled + Time().delta / quick);
    Width = std::min(Width, LaneWidth * (1 - _pulled));
}

void Scarf::DrawMark(Scenery& scenery)
{
    if (HasRolledPast() && IsRefuge) return DrawLying(scenery);
    if (_pulled >= 1) return;
    Beam::DrawMark(scenery);
    DrawStitches(scenery);
}

void Scarf::DrawStitches(Scenery& scenery) const
{
    constexpr float behind = -5, row = 0.8f, deep = 0.35f, thick = 0.13f;
    const Vector3 start = ShownAt();
    const auto at = [&](float x, float z) { return scenery.SpotOnGround(start.x + x * Width, z); };
    for (float z = start.z + Length - row; z > std::max(behind, start.z); z -= row) {
        for (const float x : {-0.3f, -0.1f, 0.1f}) {
            const auto left = at(x, z + deep), middle = at(x + 0.1f, z), right = at(x + 0.2f, z + deep);
            if (!left || !middle || !right) continue;
            scenery.Marks().Line({{left->at, thick * left->scale, Stitches},
                                  {middle->at, thick * middle->scale, Stitches},
                                  {right->at, thick * right->scale, Stitches}});
        }
    }
}

// Thick enough to hide the ground. It lies a little crooked, with bands across it and a fringe at its far end.
void Scarf::DrawLying(Scenery& scenery) const
{
    constexpr float behind = -5, step = 0.5f, half = 0.42f, crooked = 0.035f, rim = 0.1f, fringe = 0.6f;
    constexpr int repeat = 9;  // steps from one pair of bands to the next
    const Vector3 start = ShownAt();
    const float far = start.z + Length;
    auto& ink = scenery.Marks();
    const auto at = [&](float side, float z) {
        return scenery.SpotOnGround(start.x + (side + crooked * std::sin(1.1f * (far - z) + start.x)) * Width, z);
    };
    const auto line = [&](const auto& from, const auto& to, engine::Color color) {
        ink.Line({{from->at, rim * from->scale, color}, {to->at, rim * to->scale, color}});
    };
    for (int row = 0; far - step * static_cast<float>(row) > std::max(behind, start.z); ++row) {
        const float from = far - step * static_cast<float>(row), to = from - step;
        const auto a = at(-half, from), b = at(half, from), c = at(half, to), d = at(-half, to);
        if (!a || !b || !c || !d) continue;
        const int place = row % repeat;
        ink.Area({a->at, b->at, c->at, d->at}, place == 1 || place == 3 ? Bands : Lying);
        line(a, d, Rim);
        line(b, c, Rim);
    }
    for (const float side : {-0.36f, -0.18f, 0.0f, 0.18f, 0.36f}) {
        const auto from = at(side, far), to = at(side, far + fringe);
        if (from && to) line(from, to, Bands);
    }
}

}
