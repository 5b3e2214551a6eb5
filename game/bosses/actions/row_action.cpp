#include <cmath>

#include "engine/rx/time.h"
#include "game/bosses/actions/great_wave.h"
#include "game/enemies/actions/attack_action.h"
#include "game/enemies/attacks/marked_attack.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/run/lane_movement.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

// What follows a great wave: one more row runs over the lanes, or over some of them. It may also come home to him, from
// behind the party.
class RowAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Send(skill); }
    Flow<bool> Send(Models::SkillData skill);

    Ref<Orvane::WarningArea> AoEObj;
    Ref<GreatWave> Attackable;
    std::int16_t Lane = 0, Width = 4;  // of players' lanes
    bool ComesHome = false;
    float StrikeTime = 1.6f;   // until it is at the party's feet
    float FrontPosition = -2;  // from the boss
    float Beyond = 7;          // how far behind the party it begins or ends
};

FIELDS(RowAction, BASE(AttackAction), AoEObj, Attackable, Lane, Width, ComesHome, StrikeTime, FrontPosition, Beyond)

Flow<bool> RowAction::Send(Models::SkillData skill)
{
    const Scoped end(Subscription::Of([this] {
        if (AoEObj) AoEObj->Self().SetActive(false);
        if (!Attackable) return;
        Attackable->Self().SetActive(false);
        Attackable->Disarm();
    }));
    const float feet = RunCoordinator::Instance().BasePosition();
    const float depth = LaneMovement().Position() + FrontPosition - feet + Beyond;
    const auto offset = LaneOffsetTo(Lane, LaneMovement());
    const auto rear = offset ? MiddleOf(feet - Beyond, LaneIndex(LaneMovement()) + *offset, Width) : std::nullopt;
    if (!rear || depth <= Beyond) co_return true;

    const auto markRest = [&](float gone) {
        const float left = depth - gone, near = ComesHome ? gone : 0;
        Mark(*AoEObj, {*rear + Vector3::Forward * (near + left / 2), LaneWidth * static_cast<float>(Width), left});
    };
    Attackable->Arm(skill, Enemy().Self());
    AoEObj->Blinks = true;
    AoEObj->StrikesAfter = StrikeTime;
    markRest(0);
    ShowWeight(AoEObj->Self(), skill, Enemy());
    AoEObj->Self().SetActive(true);
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);

    constexpr float way = WarningArea::Deep_Time;
    co_await Timer(StrikeTime - way);
    const float speed = (ComesHome ? Beyond : depth - Beyond) / way;
    const auto at = [&](float gone) { return *rear + Vector3::Forward * (ComesHome ? gone : depth - gone); };
    Attackable->Begin(at(0), AoEObj->Width);
    for (float gone = 0; gone < depth; gone += speed * physicsStep) {
        Attackable->MoveTo(at(gone));
        markRest(gone);
        co_await EveryPhysicsStep();
    }
    co_return true;
}

}
