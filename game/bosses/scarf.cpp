#include <algorithm>

#include "engine/scenery/scenery.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/attacks/marked_attack.h"

namespace Orvane {

// Wool on the ground, row after row, as on his needles. Once its ball has rolled past everybody it is only soft, and
// nobody takes it for what he has knitted next.
class Scarf final : public Beam {
public:
    void DrawMark(Scenery& scenery) override;

private:
    bool HasRolledPast() const { return ShownAt().z <= Last_Seen + 0.1f; }

    engine::Color Stitches{1, 1, 1, 1};
    engine::Color Lying{1, 1, 1, 1};
};

FIELDS(Scarf, BASE(Beam), Stitches, Lying)

void Scarf::DrawMark(Scenery& scenery)
{
    const bool isSoft = HasRolledPast();
    if (isSoft) {
        Color = Lying;
        Edge = {};
    }
    Beam::DrawMark(scenery);
    if (isSoft) return;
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

}
