/*
 * Chooses the cells that an attack strikes, as offsets from the attacker's lane and lines from 1
 * at the front to -1. PlayerTargeter gives one range per party, PlayerTargeterV2 takes the
 * parties' cells and fills up by chance, and RandomizedTargeter ignores the parties and draws from
 * rectangles that its constructor has worked out from a grid. Ranges are numbered as they are
 * added, and that number decides which one carries the motion.
 */
#include "game/enemies/ranges/targeters.h"

#include <algorithm>

#include "engine/core/random.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

// The first range of an attack brings the enemy's motion, the others come with it.
std::int16_t ActionOf(std::size_t place) { return place == 0 ? 0 : -1; }

// Compared by value, so that a party's cell can be found among the free ones.
struct Spot {
    std::int16_t laneOffset, line;
    bool operator==(const Spot&) const = default;
};

// Where the parties are, as the attacker sees it.
std::vector<Spot> PartySpots(const LaneMovement& attacker)
{
    std::vector<Spot> spots;
    for (const auto& player : RunCoordinator::Instance().Players()) {
        const auto offset = player ? LaneOffsetTo(player->CurrentLaneIndex(), attacker) : std::nullopt;
        if (offset) spots.push_back({*offset, static_cast<std::int16_t>(player->CurrentLineIndex())});
    }
    return spots;
}

}

std::vector<EnemyAttackRange> PlayerTargeter::GetAttackRanges(const LaneMovement& attacker) const
{
    std::vector<AttackRange> ranges;
    for (const auto& spot : PartySpots(attacker)) {
        // Half is rounded down: width 3 starts one lane before the party and ends one after, width
        // 2 covers the lane before and the party's own.
        const auto first = static_cast<std::int16_t>(spot.laneOffset - _width / 2);
        ranges.push_back({first, spot.line, _width, _depth, ActionOf(ranges.size())});
    }
    return ranges;
}

std::vector<EnemyAttackRange> PlayerTargeterV2::GetAttackRanges(const LaneMovement& attacker) const
{
    std::vector<Spot> free, chosen;
    for (std::int16_t line = -1; line <= 1; ++line) {
        for (int lane = 0; lane < PlayerLaneCount(attacker); ++lane) {
            free.push_back({*LaneOffsetTo(lane, attacker), line});
        }
    }
    for (const auto& spot : PartySpots(attacker)) {
        // Only a cell still free is taken, so two parties on one cell bring a single range.
        if (std::erase(free, spot) > 0) chosen.push_back(spot);
    }
    // _num limits only the filling up: two parties on different cells are both struck even if it
    // is 1. With four lanes there are twelve cells, and the loop ends when none is left.
    while (static_cast<int>(chosen.size()) < _num && !free.empty()) {
        const auto drawn = free.begin() + SharedRandom().Range(0, static_cast<std::int32_t>(free.size()));
        chosen.push_back(*drawn);
        free.erase(drawn);
    }
    std::vector<AttackRange> ranges;
    for (const auto& spot : chosen) {
        const auto first = static_cast<std::int16_t>(spot.laneOffset - _width / 2);
        ranges.push_back({first, spot.line, _width, _depth, ActionOf(ranges.size())});
    }
    return ranges;
}

RandomizedTargeter::RandomizedTargeter(std::int16_t width, std::int16_t depth, Grid attackableRange,
                                       Function<float(int)> getTiming, std::int16_t count, bool isPlayActionOnce)
    : _width(width),
      _depth(depth),
      _attackableRange(std::move(attackableRange)),
      _getTiming(std::move(getTiming)),
      _count(count),
      _isPlayActionOnce(isPlayActionOnce)
{
    // Needs width, depth and grid, which the initializers have set by now.
    CreateIndexes();
}

void RandomizedTargeter::CreateIndexes()
{
    const int lines = static_cast<int>(_attackableRange.size());
    for (int line = 0; line + _depth <= lines; ++line) {
        const int lanes = static_cast<int>(_attackableRange[static_cast<std::size_t>(line)].size());
        for (int lane = 0; lane + _width <= lanes; ++lane) {
            if (IsAvailableRange(lane, line)) _rangeIndexes.push_back({line, lane});
        }
    }
}

bool RandomizedTargeter::IsAvailableRange(int lane, int line) const
{
    const auto first = _attackableRange.begin() + line;
    return std::all_of(first, first + _depth, [&](const std::string& cells) {
        // Lines may differ in length, and substr throws if it starts beyond the end. The clamp
        // gives an empty piece instead, which the size check rejects. In "x.xx" width 2 fits only
        // at lane 2.
        const auto struck = std::string_view(cells).substr(std::min(static_cast<std::size_t>(lane), cells.size()),
                                                           static_cast<std::size_t>(_width));
        return static_cast<int>(struck.size()) == _width && struck.find('.') == std::string_view::npos;
    });
}

std::vector<EnemyAttackRange> RandomizedTargeter::GetAttackRanges(const LaneMovement& attacker) const
{
    // Shuffled as a copy, since this method is const and the list serves later calls too.
    auto cells = _rangeIndexes;
    SharedRandom().Shuffle(cells);
    std::vector<AttackRange> ranges;
    for (const auto& cell : cells) {
        // Counts kept ranges, so a cell without an offset is replaced by the next one and leaves
        // no gap in the timing. Rectangles may overlap; only their first cells differ.
        if (static_cast<int>(ranges.size()) >= _count) break;
        const auto offset = LaneOffsetTo(cell.lane, attacker);
        if (!offset) continue;
        const auto action = _isPlayActionOnce ? ActionOf(ranges.size()) : std::int16_t{0};
        ranges.push_back({*offset, static_cast<std::int16_t>(1 - cell.line), _width, _depth, action,
                          _getTiming(static_cast<int>(ranges.size()))});
    }
    return ranges;
}

}
