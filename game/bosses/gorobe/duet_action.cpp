#include <algorithm>
#include <cstdlib>
#include <map>
#include <utility>

#include "game/bosses/gorobe/slumber.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

// ゴロベエ strikes together with the child that sleeps on him. Its part comes after his own, and it misses that unless
// it is awake. Where it JoinsIn, it takes a lane more of each blow as long as it is awake.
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
    using ByTime = std::map<float, std::vector<EnemyAttackRange>>;
    static ByTime Blows(const std::vector<EnemyAttackRange>& ranges);
    static EnemyAttackRange& SignOf(const EnemyAttackRange& blow, std::vector<EnemyAttackRange>& ranges);
    std::vector<EnemyAttackRange> WithItsLane(std::vector<EnemyAttackRange> ranges) const;
    std::vector<EnemyAttackRange> WithItsLanes(std::vector<EnemyAttackRange> ranges, const ByTime& blows) const;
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

// The last on each lane, by their times. What comes before it only counts.
DuetAction::ByTime DuetAction::Blows(const std::vector<EnemyAttackRange>& ranges)
{
    ByTime blows;
    for (const auto& range : ranges) {
        const bool isLast = std::ranges::none_of(ranges, [&](const EnemyAttackRange& other) {
            return other.LaneOffset == range.LaneOffset && other.Time > range.Time;
        });
        if (isLast) blows[range.Time].push_back(range);
    }
    return blows;
}

// The outer one that is further from his: next to what he strikes one is always safe.
std::vector<EnemyAttackRange> DuetAction::WithItsLane(std::vector<EnemyAttackRange> ranges) const
{
    if (const auto blows = Blows(ranges); blows.size() > 1) return WithItsLanes(std::move(ranges), blows);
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

// What tells of a blow: the last before it on its lane.
EnemyAttackRange& DuetAction::SignOf(const EnemyAttackRange& blow, std::vector<EnemyAttackRange>& ranges)
{
    EnemyAttackRange* last = nullptr;
    for (auto& range : ranges) {
        const bool isBefore = range.LaneOffset == blow.LaneOffset && range.Time < blow.Time;
        if (isBefore && (!last || range.Time > last->Time)) last = &range;
    }
    if (!last) throw InvalidOperationException("nothing tells of a blow");
    return *last;
}

// Where he strikes some and then the others, it takes of those that aren't struck at the time all but one. These two
// lie side by side: one step is enough. So it is at first, for he has begun to count where the party runs.
std::vector<EnemyAttackRange> DuetAction::WithItsLanes(std::vector<EnemyAttackRange> ranges, const ByTime& blows) const
{
    const auto& first = blows.begin()->second;
    auto then = blows.rbegin()->second;
    std::ranges::sort(then, {}, [start = ranges.front().LaneOffset](const EnemyAttackRange& range) {
        return std::abs(range.LaneOffset - start);
    });
    for (const auto& before : then) {
        for (const auto& after : first) {
            if (std::abs(before.LaneOffset - after.LaneOffset) != 1) continue;
            constexpr float struck = 0.05f;  // what has been told of a lane ends with the blow
            for (const auto& blow : then) {
                auto& sign = SignOf(blow, ranges);
                sign.Time = std::max(sign.Time, first.front().Time + struck);
            }
            auto his = ranges;
            const auto join = [&](const std::vector<EnemyAttackRange>& free, const EnemyAttackRange& safe,
                                  const EnemyAttackRange& blow) {
                auto told = SignOf(blow, his);  // its lanes are told when his are
                for (auto its : free) {
                    if (its.LaneOffset == safe.LaneOffset) continue;
                    told.LaneOffset = its.LaneOffset;
                    ranges.push_back(told);
                    its.Time = blow.Time;
                    its.ActionIndex = static_cast<std::int16_t>(JoinsIn);
                    ranges.push_back(its);
                }
            };
            join(then, before, first.front());
            join(first, after, then.front());
            return ranges;
        }
    }
    return ranges;
}

Flow<Unit> DuetAction::PlayMotionOf(EnemyAttackRange range)
{
    if (!IsIts(range)) co_return co_await LineAttackAction::PlayMotionOf(range);
    co_await Timer(range.Time);
    range.Time = 0;
    if (_hasMissed) co_return;
    if (Sleeper->IsAwake()) co_return co_await LineAttackAction::PlayMotionOf(range);
    _hasMissed = true;
    for (const auto& blow : _itsBlows) {
        if (blow) blow->ResetAttack();
    }
    co_await PlayAndWait(MissedActionName, 1);
}

}
