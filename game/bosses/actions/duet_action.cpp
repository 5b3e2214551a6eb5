#include <algorithm>

#include "game/bosses/slumber.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

// He strikes together with somebody who sleeps on him. Its part comes after his own: whoever has been quiet until then
// has let it fall asleep again, and it misses all the rest.
class DuetAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override
    {
        _itsBlows.clear();
        _hasMissed = false;
        return LineAttackAction::SkillAction(param, skill);
    }
    void OnSent(LineAttackObject& attack, const EnemyAttackRange& range) override
    {
        if (IsIts(range)) _itsBlows.emplace_back(&attack);
    }
    Flow<Unit> PlayMotionOf(EnemyAttackRange range) override;
    bool IsIts(const EnemyAttackRange& range) const { return std::ranges::count(ItsPart, range.ActionIndex) > 0; }

    Ref<Slumber> Sleeper;
    std::vector<int> ItsPart;      // by the ranges' ActionIndex
    std::string MissedActionName;  // what he does instead
    std::vector<Ref<LineAttackObject>> _itsBlows;
    bool _hasMissed = false;
};

FIELDS(DuetAction, BASE(LineAttackAction), Sleeper, ItsPart, MissedActionName)

Flow<Unit> DuetAction::PlayMotionOf(EnemyAttackRange range)
{
    if (!IsIts(range)) co_return co_await LineAttackAction::PlayMotionOf(range);
    co_await Timer(range.Time);
    range.Time = 0;
    if (_hasMissed) co_return;
    if (!Sleeper->IsFast()) co_return co_await LineAttackAction::PlayMotionOf(range);
    _hasMissed = true;
    for (const auto& blow : _itsBlows) {
        if (blow) blow->ResetAttack();
    }
    co_await PlayAndWait(MissedActionName, 1);
}

}
