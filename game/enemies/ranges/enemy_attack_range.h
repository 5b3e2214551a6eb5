#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/core/fields.h"
#include "engine/core/geometry.h"
#include "framework/names.h"
#include "game/run/lane.h"

namespace Orvane {

class LaneMovement;

// The ground that an enemy strikes: lanes and lines of the field on which a party runs. Lines lie 2 apart, the party's
// own are 1 (ahead of its pace maker), 0 and -1. Who decides on an attack draws its ranges; the others get them with
// it.
struct EnemyAttackRange {
    std::int16_t LaneOffset = 0;    // from the attacker's lane to the first, over all lanes
    std::int16_t LineOffset = 0;    // its front line
    std::int16_t Width = 1;         // lanes that players have, to the right
    std::int16_t Depth = 1;         // lines, backwards
    std::int16_t ActionIndex = -1;  // of the motion that goes with it; below 0 there is none
    float Time = 0;                 // seconds after the attack's own times

    bool operator==(const EnemyAttackRange&) const = default;
};

// Chooses what an attack strikes, each time anew.
class IAttackRangeTargeter {
public:
    using AttackRange = EnemyAttackRange;

    virtual ~IAttackRangeTargeter() = default;
    virtual std::vector<AttackRange> GetAttackRanges(const LaneMovement& attacker) const = 0;
};

// The same ranges each time.
class FixedRangeTargeter final : public IAttackRangeTargeter {
public:
    explicit FixedRangeTargeter(std::vector<AttackRange> ranges) : _attackRanges(std::move(ranges)) {}
    std::vector<AttackRange> GetAttackRanges(const LaneMovement&) const override { return _attackRanges; }

private:
    std::vector<AttackRange> _attackRanges;
};

// ---- On the course ----

constexpr float LineDepth = 2;

// A piece of ground, upright to the course.
struct CourseArea {
    Vector3 center;
    float width = 0;
    float depth = 0;
};
// Where a range lies at this moment: it moves on with the party. None if the course has none of its lanes there; where
// it has only some, those.
std::optional<CourseArea> AreaOf(const EnemyAttackRange& range, const LaneMovement& attacker);

int LaneIndex(const LaneMovement& attacker);  // of his lane, over all lanes of its group
// Of so many players' lanes side by side, at a distance on the course; or of those of them that it has there.
std::optional<Vector3> MiddleOf(float distance, int firstLane, int width);
// So many lanes beside the attacker's; a half is between two.
std::optional<Vector3> SpotBetween(const LaneMovement& attacker, float distance, float laneOffset);
// Likewise, counted from the first of the players' lanes.
std::optional<Vector3> SpotOnLane(const LaneMovement& attacker, float distance, float playerLane);

// From the attacker's lane to one that players have, where he is now. None if there is no such lane.
std::optional<std::int16_t> LaneOffsetTo(int playerLane, const LaneMovement& attacker);
int PlayerLaneCount(const LaneMovement& attacker);

}
