#include <algorithm>
#include <iterator>
#include <utility>

#include "game/bosses/slumber.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

// He strikes together with somebody who sleeps on him. Its part comes after his own: whoever has been quiet until then
// has let it fall asleep again, and it misses all the rest. Where it JoinsIn, it takes a lane more while it is awake.
class DuetAction final : public LineAttackAction {
private:
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override
    {
        return [this, alone = LineAttackAction::CreateParamCreator(skill)] {
            auto param = alone();
            if (JoinsIn < 0 || !Sleeper->IsAwake()) return param;
            return CreateParam(WithItsLane(param.Read<LineAttackParam>().Ranges));
        };
    }
    static std::vector<EnemyAttackRange> Blows(const std::vector<EnemyAttackRange>& ranges);
    std::vector<EnemyAttackRange> WithItsLane(std::vector<EnemyAttackRange> ranges) const;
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
    int JoinsIn = -1;              // with this ActionIndex
    std::vector<Ref<LineAttackObject>> _itsBlows;
    bool _hasMissed = false;
};

FIELDS(DuetAction, BASE(LineAttackAction), Sleeper, ItsPart, MissedActionName, JoinsIn)

// The last on each lane. What comes before it only counts.
std::vector<EnemyAttackRange> DuetAction::Blows(const std::vector<EnemyAttackRange>& ranges)
{
    std::vector<EnemyAttackRange> blows;
    std::ranges::copy_if(ranges, std::back_inserter(blows), [&](const EnemyAttackRange& range) {
        return std::ranges::none_of(ranges, [&](const EnemyAttackRange& other) {
            return other.LaneOffset == range.LaneOffset && other.Time > range.Time;
        });
    });
    return blows;
}

// The outer one that is further from his: next to what he strikes one is always safe. Where he strikes all of them one
// after another it is two blows ahead or behind, so that the one that he has just struck is safe.
std::vector<EnemyAttackRange> DuetAction::WithItsLane(std::vector<EnemyAttackRange> ranges) const
{
    const auto blows = Blows(ranges);
    if (std::cmp_equal(blows.size(), PlayerLaneCount(LaneMovement()))) {
        for (std::size_t i = 0; i < blows.size(); ++i) {
            auto its = blows[i];
            its.LaneOffset = blows[(i + 2) % blows.size()].LaneOffset;
            its.ActionIndex = static_cast<std::int16_t>(JoinsIn);
            ranges.push_back(its);
        }
        return ranges;
    }
    const int last = PlayerLaneCount(LaneMovement()) - 1;
    const auto isFree = [&](int lane) {
        const auto offset = LaneOffsetTo(lane, LaneMovement());
        return offset && std::ranges::none_of(ranges, [&](const EnemyAttackRange& range) {
                   return *offset >= range.LaneOffset && *offset < range.LaneOffset + range.Width;
               });
    };
    for (const auto& [own, next] : {std::pair{0, 1}, std::pair{last, last - 1}}) {
        if (ranges.empty() || !isFree(own) || !isFree(next)) continue;
        auto its = ranges.front();
        its.LaneOffset = *LaneOffsetTo(own, LaneMovement());
        its.Width = 1;
        its.ActionIndex = static_cast<std::int16_t>(JoinsIn);
        ranges.push_back(its);
        break;
    }
    return ranges;
}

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
