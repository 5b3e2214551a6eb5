/*
 * Shows before a lane attack which lanes it will strike, and draws rows of stitches over a beam's
 * mark. The action reads the same lanes from the bytes that its base then strikes, so what hangs
 * there and what comes agree.
 */
#include <algorithm>

#include "engine/scenery/scenery.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/ranges/enemy_attack_range.h"

namespace Orvane {

// What rolls out along the lanes hangs from his needles first: a piece for each lane. Where he has dropped one, one
// slips through.
class KnitAction final : public StayLaneAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData& skill) override
    {
        const auto lanes = bytes.Read<LaneAttackParam>().OffsetAndDelays;
        for (std::size_t i = 0; i < Pieces.size(); ++i) {
            const auto offset = LaneOffsetTo(static_cast<int>(i), LaneMovement());
            // A lane that the course lacks has no offset, and shows neither piece nor gap.
            const bool isKnit = offset && std::ranges::find(lanes, *offset, &OffsetAndDelay::LaneOffset) != lanes.end();
            Pieces[i]->SetActive(isKnit);
            if (i < Gaps.size()) Gaps[i]->SetActive(offset && !isKnit);
        }
        // Off and on again, so that needles still active from the last time are activated anew.
        Needles->SetActive(false);
        Needles->SetActive(true);
        return StayLaneAttackAction::SkillAction(bytes, skill);
    }

    Ref<Entity> Needles;
    std::vector<Ref<Entity>> Pieces, Gaps;  // for each of the players' lanes
};

FIELDS(KnitAction, BASE(StayLaneAttackAction), Needles, Pieces, Gaps)

// Wool on the ground, row after row.
class Scarf final : public Beam {
public:
    void DrawMark(Scenery& scenery) override;

private:
    engine::Color Stitches{1, 1, 1, 1};
};

FIELDS(Scarf, BASE(Beam), Stitches)

void Scarf::DrawMark(Scenery& scenery)
{
    Beam::DrawMark(scenery);
    constexpr float behind = -5, row = 0.8f, deep = 0.35f, thick = 0.13f;
    const Vector3 start = ShownAt();
    const auto at = [&](float x, float z) { return scenery.SpotOnGround(start.x + x * Width, z); };
    // From the far end towards the party. With a start at 0 and a Length of 3 the rows lie at 2.2,
    // 1.4 and 0.6.
    for (float z = start.z + Length - row; z > std::max(behind, start.z); z -= row) {
        // Each stitch is 0.2 of the width and begins where its neighbour ends, so together they
        // cover -0.3 to 0.3.
        for (const float x : {-0.3f, -0.1f, 0.1f}) {
            const auto left = at(x, z + deep), middle = at(x + 0.1f, z), right = at(x + 0.2f, z + deep);
            // One point without ground drops the whole stitch, not the row.
            if (!left || !middle || !right) continue;
            scenery.Marks().Line({{left->at, thick * left->scale, Stitches},
                                  {middle->at, thick * middle->scale, Stitches},
                                  {right->at, thick * right->scale, Stitches}});
        }
    }
}

}
