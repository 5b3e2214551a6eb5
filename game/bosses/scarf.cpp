#include <algorithm>

#include "engine/scenery/scenery.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/attacks/marked_attack.h"

namespace Orvane {

// Wool on the ground, row after row, as on his needles. Once its ball has rolled past everybody it is a soft scarf that
// one likes to step on, and nobody takes it for what he has knitted next.
class Scarf final : public Beam {
public:
    void DrawMark(Scenery& scenery) override;

private:
    bool HasRolledPast() const { return ShownAt().z <= Last_Seen + 0.1f; }
    void DrawStitches(Scenery& scenery) const;
    void DrawLying(Scenery& scenery) const;

    engine::Color Stitches{1, 1, 1, 1};
    engine::Color Lying{1, 1, 1, 1};
    engine::Color Bands{1, 1, 1, 1};  // across it
};

FIELDS(Scarf, BASE(Beam), Stitches, Lying, Bands)

void Scarf::DrawMark(Scenery& scenery)
{
    if (HasRolledPast()) return DrawLying(scenery);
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

// Thick enough to hide the ground, with bands across it, a wavy rim and a fringe at its far end.
void Scarf::DrawLying(Scenery& scenery) const
{
    constexpr float behind = -5, step = 0.5f, wide = 0.46f, wave = 0.025f, fringe = 0.6f, thread = 0.11f;
    constexpr int repeat = 9;  // steps from one pair of bands to the next
    const Vector3 start = ShownAt();
    const float far = start.z + Length;
    auto& ink = scenery.Marks();
    const auto at = [&](float x, float z) { return scenery.SpotOnGround(start.x + x * Width, z); };
    const auto half = [&](int row) { return row % 2 == 0 ? wide + wave : wide - wave; };
    for (int row = 0; far - step * static_cast<float>(row) > std::max(behind, start.z); ++row) {
        const float from = far - step * static_cast<float>(row), to = from - step;
        const float upper = half(row), lower = half(row + 1);
        const auto a = at(-upper, from), b = at(upper, from), c = at(lower, to), d = at(-lower, to);
        if (!a || !b || !c || !d) continue;
        const int place = row % repeat;
        ink.Area({a->at, b->at, c->at, d->at}, place == 1 || place == 3 ? Bands : Lying);
    }
    for (const float side : {-0.36f, -0.18f, 0.0f, 0.18f, 0.36f}) {
        const auto from = at(side, far), to = at(side, far + fringe);
        if (from && to) ink.Line({{from->at, thread * from->scale, Bands}, {to->at, thread * to->scale, Bands}});
    }
}

}
