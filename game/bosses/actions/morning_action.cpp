/*
 * Gives the line attack's ranges one of two motions by lane, then runs the attack beside a timer
 * for the last shield.
 */
#include "game/bosses/actions/morning_action.h"

#include "engine/rx/time.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"

namespace Orvane {

FIELDS(MorningAction, BASE(LineAttackAction), Lessons)

ParamCreator MorningAction::CreateParamCreator(const Models::EnemySkillData* skill)
{
    return [this, draw = LineAttackAction::CreateParamCreator(skill)] {
        auto param = draw().Read<LineAttackParam>();
        const auto middle = LaneOffsetTo(PlayerLaneCount(LaneMovement()) / 2, LaneMovement());
        // With four lanes the middle is lane 2, so lanes 2 and 3 turn from motion 0 to 1; other
        // indices stay.
        for (auto& range : param.Ranges) {
            if (range.ActionIndex == 0 && middle && range.LaneOffset >= *middle) range.ActionIndex = 1;
        }
        return ActionParam::Of(param);
    };
}

Flow<Unit> MorningAction::Wake()
{
    constexpr float landed = 0.25f;
    const auto open = After(Times().StartHitTime + landed, [boss = GetInParent<BossCustomizableBehaviour>()] {
        if (boss) boss->Shields().SpareLast(false);
    });
    // Ends with this coroutine, so an attack called off early opens nothing later.
    const Scoped opening(open.Subscribe([](Unit) {}));
    co_await Perform(*this);
}

}
