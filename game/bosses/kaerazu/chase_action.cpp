#include "engine/rx/time.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/attack_action.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// The flame of the candle that カエラズ carries tells which half of the road is struck: twice the one where the party
// is, and then the other, so that whoever reads it also knows when to stay. Once his life runs low it leans away from
// the party first, and tips over to it; only every third time it still means it. Whoever gets away from that has
// brought him down with it.
class ChaseAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData&) override
    {
        constexpr int half = 2;  // lanes
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const auto party = RunCoordinator::Instance().MyPlayer();
        const bool isRight = party && party->CurrentLaneIndex() >= half;
        if (boss && boss->IsInsanity() && ++_timesShort % 3 != 0) return TipOver(isRight);
        const bool strikesRight = ++_times % 3 == 0 ? !isRight : isRight;
        return Perform(strikesRight ? *Right : *Left);
    }

    Flow<bool> TipOver(bool isRight)
    {
        const auto& life = RunCoordinator::Instance().Hp;
        const int before = life.Value();
        bool isOver = false;
        const Scoped strikes(
            Perform(isRight ? *OtherRight : *OtherLeft).Finally([&isOver] { isOver = true; }).Subscribe([](bool) {}));
        for (const double arrives = Time().game + ArriveTime; !isOver && Time().game < arrives;) co_await NextFrame();
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const bool isMissed = life.Value() >= before && boss && !boss->Shields().AreDefenceless();
        if (isMissed) co_await PlayAndWait(isRight ? RightFallName : LeftFallName, 1);
        while (!isOver) co_await NextFrame();
        co_return true;
    }

    Ref<EnemySkillAction> Left, Right;            // what strikes that half
    Ref<EnemySkillAction> OtherLeft, OtherRight;  // when his flame tips over
    std::string LeftFallName, RightFallName;      // and he with it,
    float ArriveTime = 3.3f;                      // when they have passed the party
    int _times = 0;                               // that it meant it
    int _timesShort = 0;                          // that his candle was
};

FIELDS(ChaseAction, BASE(AttackAction), Left, Right, OtherLeft, OtherRight, LeftFallName, RightFallName, ArriveTime)

}
