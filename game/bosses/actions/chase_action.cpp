#include <vector>

#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/attack_action.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Strikes one half of the road: first the one to which the party would run, the next time the one where it stands, and
// so on. Whoever always steps aside without looking meets him. Once his life runs low he does it again, and in another
// way: also whoever has just got away has to look and go on.
class ChaseAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData&) override { return Chase(); }
    Flow<bool> Chase()
    {
        constexpr int half = 2;  // lanes
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const int times = boss->IsInsanity() ? MadTimes : 1;
        for (int i = 0; i < times && boss && !boss->Shields().AreDefenceless(); ++i) {
            const auto party = RunCoordinator::Instance().MyPlayer();
            const bool isRight = party && party->CurrentLaneIndex() >= half;
            if (i == 0) {
                const bool isBeside = TimesDone() % 2 == 1;
                co_await Perform(isRight != isBeside ? *Right : *Left);
            } else {
                co_await Perform(isRight ? *AgainRight : *AgainLeft);
            }
        }
        co_return true;
    }

    Ref<EnemySkillAction> Left, Right;  // what strikes that half
    Ref<EnemySkillAction> AgainLeft, AgainRight;
    int MadTimes = 2;
};

FIELDS(ChaseAction, BASE(AttackAction), Left, Right, AgainLeft, AgainRight, MadTimes)

}
