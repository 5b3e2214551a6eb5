#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/attack_action.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Strikes the half of the road where the party is. Once his life runs low he does so in another way every second time,
// beginning with that: whoever believes the first sign has to look again.
class ChaseAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData&) override
    {
        constexpr int half = 2;  // lanes
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const auto party = RunCoordinator::Instance().MyPlayer();
        const bool isRight = party && party->CurrentLaneIndex() >= half;
        _isOther = boss && boss->IsInsanity() && !_isOther;
        if (_isOther) return Perform(isRight ? *OtherRight : *OtherLeft);
        return Perform(isRight ? *Right : *Left);
    }

    Ref<EnemySkillAction> Left, Right;  // what strikes that half
    Ref<EnemySkillAction> OtherLeft, OtherRight;
    bool _isOther = false;
};

FIELDS(ChaseAction, BASE(AttackAction), Left, Right, OtherLeft, OtherRight)

}
