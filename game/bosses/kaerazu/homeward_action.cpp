#include <utility>
#include <vector>

#include "engine/rx/time.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// カエラズ turns his back and leaves, for he thinks that his candle is out. One may strike him in peace meanwhile,
// until it leans and drips, lane after lane, from the far side of the road towards the party: where it has just fallen
// one is safe. Then he looks up. If it does go out meanwhile, nothing falls any more.
//
// From the second time on he turns round at the edge and comes back, to the lane before the one where he began: whoever
// has slipped through behind him does so once more.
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
        const bool isRight = party->CurrentLaneIndex() >= PlayerLaneCount(LaneMovement()) / 2;
        const bool returns = TimesDone() > 1;
        const Scoped dripping(Drip(isRight, returns, skill).Subscribe([](Unit) {}));
        const auto& first = isRight ? LeftDripName : RightDripName;
        const auto& second = isRight ? RightDripName : LeftDripName;
        if (!co_await GoesOn(first) || !co_await GoesOn(second)) co_return true;
        if (returns && !co_await GoesOn(isRight ? LeftReturnName : RightReturnName)) co_return true;
        co_await GoesOn(isRight != returns ? RightActionName : LeftActionName);
        co_return true;
    }

    Flow<Unit> Drip(bool goesRight, bool returns, Models::SkillData skill)
    {
        const int all = PlayerLaneCount(LaneMovement());
        for (int i = 0; i < all; ++i) co_await DripOn(goesRight ? i : all - 1 - i, skill);
        if (!returns) co_return;
        co_await Timer(Apart);  // one sees him turn
        for (int i = all - 2; i > 0; --i) co_await DripOn(goesRight ? i : all - 1 - i, skill);
    }

    Flow<Unit> DripOn(int lane, Models::SkillData skill)
    {
        const auto offset = LaneOffsetTo(lane, LaneMovement());
        if (!offset) co_return;
        const auto ground = CreateParam({{.LaneOffset = *offset, .LineOffset = 2, .Depth = 5}});
        co_await LineAttackAction::SkillAction(ground, skill);
        co_await Timer(Apart);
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

    float Apart = 0.55f;                          // seconds from one lane to the next
    std::string LeftDripName, RightDripName;      // his candle leans behind his back
    std::string LeftReturnName, RightReturnName;  // at the edge he turns round, to that side
    std::string LeftActionName, RightActionName;  // when he looks up
    std::vector<Ref<LineAttackObject>> _drops;
};

FIELDS(HomewardAction, BASE(LineAttackAction), Apart, LeftDripName, RightDripName, LeftReturnName, RightReturnName,
       LeftActionName, RightActionName)

}
