#include <utility>
#include <vector>

#include "engine/rx/time.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// He turns his back and leaves, for he thinks that his candle is out. One may strike him in peace meanwhile, until it
// leans and drips: first a little, all over the half where one strikes him. When he looks up, the rest falls there. If
// it does go out meanwhile, nothing falls.
class HomewardAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Leave(skill); }
    void OnSent(LineAttackObject& drop, const EnemyAttackRange&) override { _drops.emplace_back(&drop); }

    Flow<bool> Leave(Models::SkillData skill)
    {
        const Scoped end(Subscription::Of([this] {
            for (const auto& drop : std::exchange(_drops, {})) {
                if (drop) drop->ResetAttack();
            }
        }));
        const auto party = RunCoordinator::Instance().MyPlayer();
        if (!co_await GoesOn(ActionName) || !party) co_return true;
        const int half = PlayerLaneCount(LaneMovement()) / 2;
        const bool isRight = party->CurrentLaneIndex() >= half;
        std::vector<EnemyAttackRange> ground;
        for (int lane = isRight ? half : 0; lane < (isRight ? 2 * half : half); ++lane) {
            const auto offset = LaneOffsetTo(lane, LaneMovement());
            if (offset) ground.push_back({.LaneOffset = *offset, .LineOffset = 2, .Depth = 5});
        }
        const Scoped sent(LineAttackAction::SkillAction(CreateParam(ground), skill).Subscribe([](bool) {}));
        const auto& drips = isRight ? RightDripName : LeftDripName;
        if (co_await GoesOn(drips)) co_await GoesOn(isRight ? RightActionName : LeftActionName);
        co_return true;
    }

    // Whether his candle burns until the motion's end.
    Flow<bool> GoesOn(std::string motion)
    {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        View()->PlayAction(motion, 1);
        for (const double end = Time().game + View()->GetActionDuration(motion); Time().game < end;) {
            if (boss && boss->Shields().AreDefenceless()) co_return false;
            co_await NextFrame();
        }
        co_return true;
    }

    std::string LeftDripName, RightDripName;      // his candle leans behind his back
    std::string LeftActionName, RightActionName;  // when he looks up
    std::vector<Ref<LineAttackObject>> _drops;
};

FIELDS(HomewardAction, BASE(LineAttackAction), LeftDripName, RightDripName, LeftActionName, RightActionName)

}
