#include <utility>
#include <vector>

#include "engine/rx/time.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// ガランドウ listens to what is left of his own sound, and one may strike him in peace. Then it gathers below whoever
// does, on two lanes from which one step is enough, and gets out once more. How he leans tells which they are, as when
// he sings.
class LingerAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Listen(skill); }

    Flow<bool> Listen(Models::SkillData skill)
    {
        PlayAttackSFX(ActionSFXParam);
        View()->PlayAction(ActionName, 1);
        co_await Timer(ListenTime);
        const auto party = RunCoordinator::Instance().MyPlayer();
        if (!party) co_return true;
        const int last = PlayerLaneCount(LaneMovement()) - 1, lane = party->CurrentLaneIndex();
        const bool isRight = 2 * lane > last, isOuter = lane == 0 || lane == last;
        std::vector<EnemyAttackRange> ground;
        for (const int struck : {isRight ? last : 0, isOuter ? last - lane : isRight ? last - 1 : 1}) {
            const auto offset = LaneOffsetTo(struck, LaneMovement());
            if (offset) ground.push_back({.LaneOffset = *offset, .LineOffset = 2, .Depth = 5, .ActionIndex = -1});
        }
        const Scoped sent(LineAttackAction::SkillAction(CreateParam(ground), skill).Subscribe([](bool) {}));
        co_await PlayAndWait(isOuter ? OuterActionName : isRight ? RightActionName : LeftActionName, 1);
        co_return true;
    }

    std::string LeftActionName, RightActionName, OuterActionName;  // where it gathers
    float ListenTime = 1;
};

FIELDS(LingerAction, BASE(LineAttackAction), LeftActionName, RightActionName, OuterActionName, ListenTime)

}
