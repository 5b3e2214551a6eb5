/*
 * Rates one block by its geometry and its spawners. JudgeBlock gathers the ground, derives
 * obstacles for each lane from gaps, steps and spawners, merges them into rows and sends a Walk
 * through these, which adds up points and notes what is unfair. The order matters: loose planks
 * must be part of the ground before gaps are searched, and all obstacles must be known before rows
 * are formed. Throughout, z runs along the course and x across the lanes, and the findings gather
 * in one BlockJudgement.
 */
#include "tools/content_check/course_check.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "engine/physics/collider.h"
#include "game/run/block.h"
#include "game/run/layer.h"
#include "game/run/spawner.h"
#include "tools/content_check/content_tables.h"

// A block is read lane by lane: what must be jumped, what can't be passed. What begins side by side is a row, and a row
// is a decision.

namespace Orvane {

namespace {

constexpr int Lanes = 4;
constexpr float LooksLikeOne = 7, TwoJumps = 10;  // the widest gaps for one jump and for two
constexpr float JumpHeight = 1.6f;
constexpr float Beside = 3;  // what stands this close belongs to one row
constexpr float Breath = 8;  // less than this between two rows, and the second comes too soon
constexpr float FreeStart = 15, FreeEnd = 8;
constexpr float OneBlow = 150;  // an enemy with more life is better avoided

// Ordered from easy to impossible, and the order is used: Rows takes the maximum as the state of a
// lane, Walk the minimum as the best way through a row.
enum class Way { Free, Jump, Leap, Closed };

struct Obstacle {
    float from = 0, to = 0;
    int lane = 0;
    Way way = Way::Free;
    bool isGap = false;
};

struct Row {
    // The braces set all lanes to Free, the member with value 0, so a lane without an obstacle
    // needs no entry.
    std::array<Way, Lanes> ways{};
    float from = 0, to = 0;
    bool isGap = false;
};

// The lanes lie evenly around x = 0: -1.5 lane widths give lane 0, and 0.5 give lane 2. What lies
// further out is counted to the outermost lane.
int LaneAt(float x) { return std::clamp(static_cast<int>(std::lround(x / LaneWidth + 1.5f)), 0, Lanes - 1); }

// ---- The ground ----

// The upper side of a box on which one runs.
struct Plate {
    float left = 0, right = 0, from = 0, to = 0, height = 0, rise = 0;

    explicit Plate(const Shape& box)
    {
        // Moves from the centre to the middle of the upper side, then half a length back and ahead
        // along the box's own axis. A ramp thus gets its height at the near end and its whole
        // climb in rise; the width is taken as if the box were not turned.
        const Vector3 top = box.center + box.axes[1] * box.half.y, ahead = box.axes[2] * box.half.z;
        left = top.x - box.half.x, right = top.x + box.half.x;
        from = (top - ahead).z, to = (top + ahead).z;
        height = (top - ahead).y, rise = 2 * ahead.y;
    }
    // With height 0 and rise 2 from 10 to 14, the height at 12 is 1. Callers ask only for z within
    // the plate, so to is greater than from here.
    float HeightAt(float z) const { return height + rise * (z - from) / (to - from); }
};

std::optional<float> HeightAt(const std::vector<Plate>& ground, float x, float z)
{
    std::optional<float> height;
    for (const auto& one : ground) {
        if (x <= one.left || x >= one.right || z < one.from || z >= one.to) continue;
        // Where plates overlap, the highest one carries. An empty result means there is no ground
        // at all.
        height = std::max(height.value_or(one.HeightAt(z)), one.HeightAt(z));
    }
    return height;
}

void FindGaps(const std::vector<Plate>& ground, float length, int lane, std::vector<Obstacle>& found)
{
    constexpr float step = 0.25f, foot = 0.2f;
    // gap holds the start of an open hole, before the last height with ground under it. That
    // begins at 0, so a block whose ground starts higher has a step right at its entrance.
    std::optional<float> gap, before = 0;
    for (float z = 0; z < length; z += step) {
        const auto height = HeightAt(ground, MiddleOfLane(lane), z + step / 2);
        if (!height && !gap) gap = z;
        if (height && gap) {
            // A hole from 10 to 18 is 8 wide, more than 7 and at most 10, and so becomes a Leap.
            // The exchange also clears gap for the next hole.
            const float width = z - *std::exchange(gap, std::nullopt);
            const auto way = width > TwoJumps ? Way::Closed : width > LooksLikeOne ? Way::Leap : Way::Jump;
            found.push_back({z - width, z, lane, way, true});
        } else if (height && before && *height - *before > foot) {
            // Only a rise of more than 0.2 between two samples is a step, so gentle ramps and
            // drops don't count. Up to 1.6 it can be jumped, above that the lane is closed.
            found.push_back({z, z + 1, lane, *height - *before > JumpHeight ? Way::Closed : Way::Jump});
        }
        if (height) before = height;
    }
}

// A bridge that gives way holds long enough for who keeps running.
void AddLoosePlanks(const std::vector<Ref<Spawner>>& spawners, std::vector<Plate>& ground)
{
    constexpr float length = 4;
    for (const auto& spawner : spawners) {
        if (spawner->ObjectID() != "EMY6001001") continue;
        // A spawner at 20 adds ground from 20 to 24 at height 0, one lane wide, which keeps
        // FindGaps from seeing a hole there.
        const Vector3 middle{MiddleOfLane(spawner->Lane()), 0, spawner->DistanceInBlock() + length / 2};
        ground.emplace_back(Shape::Of(middle, {LaneWidth / 2, 0, length / 2}));
    }
}

// ---- What spawners bring ----

const TableRow* FindEnemy(const std::string& id, const ContentTables& tables)
{
    const auto& rows = tables.Rows("EMY");
    const auto row = std::ranges::find(rows, id, &TableRow::Name);
    return row == rows.end() ? nullptr : &*row;
}

bool IsStrong(const std::string& enemy, const ContentTables& tables)
{
    const auto* row = FindEnemy(enemy, tables);
    // An enemy with 150 life is still no obstacle, one with 151 is. An id that isn't in the table
    // counts as weak.
    return row && static_cast<float>(row->Number("HP")) > OneBlow;
}

// Some are a danger of the place and nothing more: planks, snowballs, ovens.
bool IsWorthFelling(const std::string& enemy, const ContentTables& tables)
{
    const auto* row = FindEnemy(enemy, tables);
    return row && (row->Number("Score") > 0 || !row->List("DropItemIDs").empty());
}

// So far they have come towards the party when they meet it.
float Approach(const std::string& enemy)
{
    if (enemy == "EMY7001001" || enemy == "EMY7009001" || enemy == "EMY7010001" || enemy == "EMY8001001") return 6;
    if (enemy == "EMY7004001" || enemy == "EMY8004001") return 9;
    return enemy == "EMY6002001" ? 18 : 0;
}

std::vector<Obstacle> FromSpawner(const Spawner& spawner, const ContentTables& tables)
{
    const auto at = spawner.Place().WorldPosition();
    const auto& id = spawner.ObjectID();
    if (id.starts_with("EMY")) {
        // A negative lane must not get through, as Rows uses the lane as an index. The planks are
        // left out because they already count as ground.
        if (spawner.Lane() < 0 || id == "EMY6001001" || !IsStrong(id, tables)) return {};
        // An enemy placed at 40 that approaches by 6 is met at 34.
        const float met = spawner.DistanceInBlock() - Approach(id);
        const bool isLow = id == "EMY6004001" || id == "EMY6005001";  // cushions and snapping leaves
        return {{met, met + 1, spawner.Lane(), isLow ? Way::Jump : Way::Closed}};
    }
    if (id == "TRP1000001") return {{at.z, at.z + 1, LaneAt(at.x), Way::Jump}};
    if (id == "TRP1000002") return {{at.z, at.z + 1, LaneAt(at.x), Way::Closed}};
    std::vector<Obstacle> all;
    const bool isOnAll = id == "TRP1000003" || id == "TRP1000006";  // thorns and bamboo
    for (int lane = 0; isOnAll && lane < Lanes; ++lane) all.push_back({at.z, at.z + 1, lane, Way::Jump});
    // A grate covers the lanes half a lane width to either side of its middle: at x = 0 it closes
    // lanes 1 and 2.
    for (const float side : {-0.5f, 0.5f}) {
        if (id == "TRP1000005")
            all.push_back({at.z, at.z + 1, LaneAt(at.x + side * LaneWidth), Way::Closed});  // grates
    }
    return all;
}

// ---- Rows ----

std::vector<Row> Rows(std::vector<Obstacle> obstacles)
{
    std::ranges::stable_sort(obstacles, {}, &Obstacle::from);
    std::vector<Row> rows;
    for (const auto& one : obstacles) {
        // Measured from the first obstacle of the row, not the latest, so a chain can't stretch
        // it: starts at 10, 12 and 13.5 make two rows, at 10 and 13.5. This needs the sorting
        // above.
        if (rows.empty() || one.from - rows.back().from >= Beside) rows.push_back({.from = one.from, .to = one.to});
        auto& row = rows.back();
        auto& way = row.ways[static_cast<std::size_t>(one.lane)];
        way = std::max(way, one.way);
        row.to = std::max(row.to, one.to);
        row.isGap |= one.isGap;
    }
    return rows;
}

// Walks through the rows with parties on all lanes: whoever must go aside takes the nearest lane that is left.
class Walk {
public:
    explicit Walk(BlockJudgement& judgement) : _judgement(judgement) {}

    void Pass(const Row& row)
    {
        // Closed can only be the best if all four lanes are closed. The row then gives a complaint
        // but no points, and the walk goes on as if it weren't there.
        const auto best = *std::ranges::min_element(row.ways);
        if (best == Way::Closed) return Complain(row, "nobody gets through");
        // Aside also moves the parties to their new lanes. If nobody has to move it returns 0, and
        // the row isn't forced.
        float points = best == Way::Free ? Aside(row) : best == Way::Jump ? 3.0f : 8.0f;
        const bool isForced = points > 0;
        if (isForced && row.from - _end < Breath) {
            // A jump at 20 behind a row that ended at 14 leaves only 6 and costs 9 points instead
            // of 3.
            points *= 3;
            if (_wasGap && !row.isGap && best != Way::Free) Complain(row, "comes too soon behind a gap");
        }
        if (isForced && row.from < FreeStart) Complain(row, "lies in the first 15");
        _judgement.points += points;
        // One can be wherever the way is the best.
        std::erase_if(_lanes, [&](int lane) { return row.ways[static_cast<std::size_t>(lane)] != best; });
        // If no party stands where the way is best, all such lanes are taken instead. _lanes is
        // therefore never empty, and Aside can divide by its size.
        if (_lanes.empty()) _lanes = LanesWith(row, best);
        // Stepping aside counts as done 1 behind the start of the row, while a jump lasts until
        // the row ends.
        _end = best == Way::Free ? row.from + 1 : row.to;
        _wasGap = row.isGap && best != Way::Free;
    }
    float End() const { return _end; }

private:
    static std::vector<int> LanesWith(const Row& row, Way way)
    {
        std::vector<int> lanes;
        for (int lane = 0; lane < Lanes; ++lane) {
            if (row.ways[static_cast<std::size_t>(lane)] == way) lanes.push_back(lane);
        }
        return lanes;
    }

    float Aside(const Row& row)
    {
        const auto free = LanesWith(row, Way::Free);
        int ways = 0;
        std::vector<int> next;
        for (const int lane : _lanes) {
            // Pass calls this only when a lane is free, so there is a nearest one; of two equally
            // near the lower wins. With lanes 0 and 1 free, parties on 0 to 3 move 0, 0, 1 and 2
            // lanes, an average of 0.75, and go on together on 0 and 1.
            const int nearest =
                *std::ranges::min_element(free, {}, [lane](int other) { return std::abs(other - lane); });
            ways += std::abs(nearest - lane);
            if (std::ranges::find(next, nearest) == next.end()) next.push_back(nearest);
        }
        const float points = static_cast<float>(ways) / static_cast<float>(_lanes.size());
        _lanes = next;
        return points;
    }

    void Complain(const Row& row, const std::string& what)
    {
        _judgement.unfair.push_back("what stands at " + std::to_string(std::lround(row.from)) + " " + what);
    }

    BlockJudgement& _judgement;
    std::vector<int> _lanes{0, 1, 2, 3};
    // Far enough back that the first row never comes too soon behind another.
    float _end = -100;
    bool _wasGap = false;
};

// ---- Coins that lie ----

void CheckCoins(const std::vector<Ref<Spawner>>& spawners, const std::vector<Plate>& ground,
                const std::vector<Obstacle>& obstacles, BlockJudgement& judgement)
{
    constexpr float inAJump = 0.8f;
    for (const auto& spawner : spawners) {
        const auto at = spawner->Place().WorldPosition();
        // Higher coins are left out, since they are reached by jumping. Over a hole the height is
        // measured from 0.
        if (spawner->ObjectID() != "GMK100" || at.y - HeightAt(ground, at.x, at.z).value_or(0) > inAJump) continue;
        const bool isLie = std::ranges::any_of(obstacles, [&](const Obstacle& one) {
            // For an obstacle from 30 to 31, coins between 28 and 31 on its lane count as a lure.
            return one.lane == LaneAt(at.x) && at.z > one.from - 2 && at.z < one.to && one.way != Way::Free;
        });
        if (isLie)
            judgement.unfair.push_back("the coin at " + std::to_string(std::lround(at.z)) + " leads into danger");
    }
}

bool HasDoor(const Entity& block)
{
    bool has = false;
    block.Visit([&](const Entity& entity) {
        for (const auto& component : entity.Components()) has |= component->Class().name.ends_with("OpenDoreEvent");
    });
    return has;
}

}

BlockJudgement JudgeBlock(const Entity& block, const ContentTables& tables)
{
    BlockJudgement judgement{.hasDoor = HasDoor(block)};
    // Without a Block component the length is 0, and FindGaps has nothing to look through.
    const float length = block.Get<Block>() ? block.Get<Block>()->Distance() : 0;
    std::vector<Plate> ground;
    for (const auto& collider : block.GetAllInChildren<Collider>()) {
        if (collider->Self().layer == Layer::Ground) ground.emplace_back(collider->Pose());
    }
    const auto spawners = block.GetAllInChildren<Spawner>();
    AddLoosePlanks(spawners, ground);
    std::vector<Obstacle> obstacles;
    for (int lane = 0; lane < Lanes; ++lane) FindGaps(ground, length, lane, obstacles);
    for (const auto& spawner : spawners) {
        std::ranges::copy(FromSpawner(*spawner, tables), std::back_inserter(obstacles));
        if (IsWorthFelling(spawner->ObjectID(), tables)) judgement.enemies.insert(spawner->ObjectID());
    }

    Walk walk(judgement);
    for (const auto& row : Rows(obstacles)) walk.Pass(row);
    // In a block of 60 the last row must be over by 52. Without rows End() is still -100.
    if (walk.End() > length - FreeEnd) judgement.unfair.emplace_back("something forced lies in the last 8");
    CheckCoins(spawners, ground, obstacles, judgement);
    return judgement;
}

}
