/*
 * Turns an attack's settings into concrete ranges or lanes for one attacker. The fixed line and
 * lane settings draw one candidate set, then change players' lane indexes into offsets from the
 * attacker and drop those that have none; the summon setting does the same without a draw. The
 * party-seeking and randomized settings leave the choice to targeters. Draws come from the shared
 * random source, so a second Create may give another result: call it once per decision and pass on
 * what came out, as Write and Read do for lanes.
 */
#include "game/enemies/ranges/range_settings.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "engine/core/random.h"
#include "engine/net/wire.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(FixedLineAttackRangeSetting, lotteryCandidates, aimsAtParty)
FIELDS(FixedLineAttackRangeSetting::LotteryCandidates, lineAttackRanges)
FIELDS(FixedLineAttackRangeSetting::LineAttackRange, laneIndex, lineIndex, width, depth, actionIndex, delay)
FIELDS(PlayerTargetLineAttackRangeSetting, lotteryCandidates, fromFront)
FIELDS(PlayerTargetLineAttackRangeSetting::PlayerTargetLineAttackRange, width, depth, num)
FIELDS(RandomizedLineAttackRangeSetting, AttackableRange, Width, Depth, Count, SetCount, SetInterval, IsPlayActionOnce)
FIELDS(LineAttackRangeSettingProvider, creator)
FIELDS(OffsetAndDelay, LaneOffset, LaneDelay, DisableHit)
FIELDS(LaneAttackRangeSettingProvider, lotteryCandidates)
FIELDS(LaneAttackRangeSettingProvider::LotteryCandidates, laneAttackRanges)
FIELDS(LaneAttackRangeSettingProvider::LaneAttackRange, laneIndex, laneDelay, disableHit)
FIELDS(ChargingAttackRangeSettingProvider, LotteryCount)
FIELDS(SummonAttackParamProvider, IsPlayActionOnce, Width, Depth, Speed, Attacks)
FIELDS(SummonAttackParamProvider::AttackInfo, X, Y, Time)
FIELDS(MountingAttackPointParam, OneLaneIntervals, TwoLaneIntervals, ThreeLaneIntervals, FourLaneIntervals)
FIELDS(MountingAttackPointParamProvider, setting)

const engine::Kinds& KindsOf(engine::Tag<LineAttackRangeCreatorBase>)
{
    // The names pair with the classes after the base by position, so a new kind goes into both
    // lists at the same place.
    static const auto kinds = engine::MakeKinds<LineAttackRangeCreatorBase, FixedLineAttackRangeSetting,
                                                PlayerTargetLineAttackRangeSetting, RandomizedLineAttackRangeSetting>(
        {"FixedLineAttackRangeSetting", "PlayerTargetLineAttackRangeSetting", "RandomizedLineAttackRangeSetting"});
    return kinds;
}

namespace {

template<class T> T Draw(const std::vector<T>& candidates)  // without any: what does nothing
{
    // A default set has an empty list of ranges, so the callers' loops simply don't run.
    if (candidates.empty()) return {};
    return candidates[static_cast<std::size_t>(SharedRandom().Range(0, static_cast<std::int32_t>(candidates.size())))];
}

// Judges a set by its first range with a width, since those without one are only motions. Only
// lanes count, not lines: laneIndex 1 with width 2 covers lanes 1 and 2, but not 3.
bool BeginsAtParty(const FixedLineAttackRangeSetting::LotteryCandidates& set)
{
    const auto first = std::ranges::find_if(set.lineAttackRanges, [](const auto& range) { return range.width > 0; });
    return first != set.lineAttackRanges.end() &&
           std::ranges::any_of(RunCoordinator::Instance().Players(), [&first](const auto& party) {
               // An empty entry becomes -1, which lies below any lane counted from 0.
               const int lane = party ? party->CurrentLaneIndex() : -1;
               return lane >= first->laneIndex && lane < first->laneIndex + first->width;
           });
}

}

std::vector<EnemyAttackRange> FixedLineAttackRangeSetting::Create(const LaneMovement& attacker) const
{
    // A copy, because the filter below erases sets and the setting must stay whole for the next
    // attack.
    auto sets = lotteryCandidates;
    // Filters only if at least one set would remain; otherwise all would be erased and the attack
    // would have no ranges.
    if (aimsAtParty && std::ranges::any_of(sets, BeginsAtParty)) std::erase_if(sets, std::not_fn(BeginsAtParty));
    std::vector<EnemyAttackRange> ranges;
    for (const auto& one : Draw(sets).lineAttackRanges) {
        const auto offset = LaneOffsetTo(one.laneIndex, attacker);
        // Settings count lines from the front, ranges count around the middle: 0, 1, 2 become 1,
        // 0, -1.
        const auto line = static_cast<std::int16_t>(1 - one.lineIndex);
        if (offset) ranges.push_back({*offset, line, one.width, one.depth, one.actionIndex, one.delay});
    }
    return ranges;
}

std::vector<EnemyAttackRange> PlayerTargetLineAttackRangeSetting::Create(const LaneMovement& attacker) const
{
    // Draw would return a default candidate here, whose width, depth and num are 1, and so an
    // attack that nobody has set.
    if (lotteryCandidates.empty()) return {};
    const auto drawn = Draw(lotteryCandidates);
    auto ranges = PlayerTargeterV2(drawn.width, drawn.depth, drawn.num).GetAttackRanges(attacker);
    if (!fromFront) return ranges;
    std::vector<EnemyAttackRange> rows;  // one for all who run one behind another
    const auto middle = LaneOffsetTo(PlayerLaneCount(attacker) / 2, attacker);
    for (auto& range : ranges) {
        range.LineOffset = 1;
        // What is for two goes on towards the edge: a step to the middle is enough.
        const int own = range.LaneOffset + range.Width / 2;
        // The targeter starts a range of two one lane before its cell. With the middle at 2, a
        // cell at 3 moves its range from 2 to 3, while a cell at 1 keeps its start at 0.
        if (middle && range.Width == 2 && own >= *middle) range.LaneOffset = static_cast<std::int16_t>(own);
        // Compared after the shift, so that ranges which end up on the same lane count as one. The
        // first is always kept, and with it the action 0 that brings the motion.
        if (std::ranges::count(rows, range.LaneOffset, &EnemyAttackRange::LaneOffset) == 0) rows.push_back(range);
    }
    return rows;
}

std::vector<EnemyAttackRange> RandomizedLineAttackRangeSetting::Create(const LaneMovement& attacker) const
{
    const auto timing = [this](int place) {
        // Whole-number division groups the places: with SetCount 2 and SetInterval 0.5, places 0
        // and 1 come at 0, places 2 and 3 at 0.5. The lower bound of 1 prevents a division by
        // zero.
        return SetInterval * static_cast<float>(place / std::max<int>(SetCount, 1));
    };
    const RandomizedTargeter targeter(Width, Depth, AttackableRange, timing, Count, IsPlayActionOnce);
    return targeter.GetAttackRanges(attacker);
}

// Read takes the same fields in the same order and widths; change both together.
void Write(net::Writer& writer, const OffsetAndDelay& lane)
{
    writer.Int16(lane.LaneOffset);
    writer.Float(lane.LaneDelay);
    writer.Int16(lane.DisableHit);
}

void Read(net::Reader& reader, OffsetAndDelay& lane)
{
    lane.LaneOffset = reader.Int16();
    lane.LaneDelay = net::ReadSound(reader);
    lane.DisableHit = reader.Int16() != 0;
}

std::vector<OffsetAndDelay> LaneAttackRangeSettingProvider::Create(const LaneMovement& attacker) const
{
    std::vector<OffsetAndDelay> lanes;
    for (const auto& one : Draw(lotteryCandidates).laneAttackRanges) {
        const auto offset = LaneOffsetTo(one.laneIndex, attacker);
        if (offset) lanes.push_back({*offset, one.laneDelay, one.disableHit});
    }
    return lanes;
}

// Shuffles all lane indexes and keeps the first few, so no lane comes twice. Unlike the other
// providers, it returns the indexes themselves, not offsets from the attacker.
std::vector<std::int16_t> ChargingAttackRangeSettingProvider::Create(const LaneMovement& attacker) const
{
    std::vector<std::int16_t> lanes(static_cast<std::size_t>(PlayerLaneCount(attacker)));
    std::iota(lanes.begin(), lanes.end(), std::int16_t{0});
    SharedRandom().Shuffle(lanes);
    // A negative count must become 0 before the cast, or it would turn into a huge size and keep
    // every lane. A count above the number of lanes keeps them all.
    lanes.resize(std::min(lanes.size(), static_cast<std::size_t>(std::max(LotteryCount, 0))));
    return lanes;
}

SummonAttackParam SummonAttackParamProvider::Create(const LaneMovement& attacker) const
{
    SummonAttackParam param{.Speed = Speed};
    auto& ranges = param.AttackRanges;
    for (const auto& one : Attacks) {
        const auto offset = LaneOffsetTo(one.X, attacker);
        // Asks what has been kept, not the place in Attacks: if the first attack's lane is
        // dropped, the next one kept still gets action 0.
        const std::int16_t action = IsPlayActionOnce && !ranges.empty() ? -1 : 0;
        if (offset) ranges.push_back({*offset, one.Y, Width, Depth, action, one.Time});
    }
    return param;
}

}
