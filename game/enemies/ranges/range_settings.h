#pragma once

#include <memory>

#include "engine/net/binary.h"
#include "framework/app/behaviour.h"
#include "game/enemies/ranges/targeters.h"

// How an enemy's attack chooses its ground, as its template says. Below the action's object lies an object for each way
// to choose, named after the AttackParamName of the skills that use it, with one of these providers:
//
//     { "name": "Zigzag", "components": { "LineAttackRangeSettingProvider": { "creator": {
//         "$type": "RandomizedLineAttackRangeSetting", "Count": 4, "SetCount": 2, "SetInterval": 0.5 } } } }
//
// Who decides on the attack draws once; the others are told what came out. Lanes that the course doesn't have are left
// out.
namespace Orvane {

// ---- Lines and lasers: cells of the field ----

class LineAttackRangeCreatorBase {
public:
    virtual ~LineAttackRangeCreatorBase() = default;
    virtual std::vector<EnemyAttackRange> Create(const LaneMovement& attacker) const = 0;
};
const engine::Kinds& KindsOf(engine::Tag<LineAttackRangeCreatorBase>);

// One of several sets. Ranges without a width are only motions.
class FixedLineAttackRangeSetting final : public LineAttackRangeCreatorBase {
public:
    struct LineAttackRange {
        std::int16_t laneIndex = 0;  // of players' lanes
        std::int16_t lineIndex = 0;  // 0 is the front line
        std::int16_t width = 1, depth = 1;
        std::int16_t actionIndex = 0;
        float delay = 0;
    };
    struct LotteryCandidates {
        std::vector<LineAttackRange> lineAttackRanges;
    };
    std::vector<EnemyAttackRange> Create(const LaneMovement& attacker) const override;

    std::vector<LotteryCandidates> lotteryCandidates;
    bool aimsAtParty = false;  // only those sets whose first blow strikes one, if there are any
};

// Where the parties are, and elsewhere, with one of several sizes.
class PlayerTargetLineAttackRangeSetting final : public LineAttackRangeCreatorBase {
public:
    struct PlayerTargetLineAttackRange {
        std::int16_t width = 1, depth = 1;
        std::int16_t num = 1;
    };
    std::vector<EnemyAttackRange> Create(const LaneMovement& attacker) const override;

    std::vector<PlayerTargetLineAttackRange> lotteryCandidates;
    bool fromFront = false;  // however near to the attacker they are: from the front line on
};

// Anywhere, in sets one after another.
class RandomizedLineAttackRangeSetting final : public LineAttackRangeCreatorBase {
public:
    std::vector<EnemyAttackRange> Create(const LaneMovement& attacker) const override;

    RandomizedTargeter::Grid AttackableRange = RandomizedTargeter::Default_Attackable_Range();
    std::int16_t Width = 1, Depth = 1;
    std::int16_t Count = 1;
    std::int16_t SetCount = 1;  // of them come at once
    float SetInterval = 0;      // seconds between sets
    bool IsPlayActionOnce = true;
};

class LineAttackRangeSettingProvider : public BrindleBehaviour {
public:
    std::vector<EnemyAttackRange> Create(const LaneMovement& attacker) const { return creator->Create(attacker); }

private:
    std::shared_ptr<const LineAttackRangeCreatorBase> creator;
};
using LaserAttackRangeSettingProvider = LineAttackRangeSettingProvider;

// ---- Whole lanes ----

struct OffsetAndDelay {
    std::int16_t LaneOffset = 0;  // from the attacker's lane
    float LaneDelay = 0;          // seconds after the attack's own times
    bool DisableHit = false;      // what comes there does nothing, and no red tells of it
};
void Write(net::Writer& writer, const OffsetAndDelay& lane);
void Read(net::Reader& reader, OffsetAndDelay& lane);

class LaneAttackRangeSettingProvider : public BrindleBehaviour {
public:
    struct LaneAttackRange {
        std::int16_t laneIndex = 0;  // of players' lanes
        float laneDelay = 0;
        bool disableHit = false;
    };
    struct LotteryCandidates {
        std::vector<LaneAttackRange> laneAttackRanges;
    };
    std::vector<OffsetAndDelay> Create(const LaneMovement& attacker) const;

private:
    std::vector<LotteryCandidates> lotteryCandidates;  // one of these sets
};

// So many different players' lanes.
class ChargingAttackRangeSettingProvider : public BrindleBehaviour {
public:
    std::vector<std::int16_t> Create(const LaneMovement& attacker) const;

private:
    int LotteryCount = 1;
};

// ---- Volleys ----

struct SummonAttackParam {
    std::vector<EnemyAttackRange> AttackRanges;
    float Speed = 0;
};

class SummonAttackParamProvider : public BrindleBehaviour {
public:
    struct AttackInfo {
        std::int16_t X = 0;  // of players' lanes
        std::int16_t Y = 0;  // how many steps higher it flies
        float Time = 0;
    };
    SummonAttackParam Create(const LaneMovement& attacker) const;

private:
    bool IsPlayActionOnce = true;
    std::int16_t Width = 1, Depth = 1;
    float Speed = 0;
    std::vector<AttackInfo> Attacks;
};

// ---- Traps ----

// How far behind the beginning of the attack a trap is laid, for each of the players' lanes.
struct MountingAttackPointParam {
    std::vector<float> OneLaneIntervals, TwoLaneIntervals, ThreeLaneIntervals, FourLaneIntervals;
};

class MountingAttackPointParamProvider : public BrindleBehaviour {
public:
    const MountingAttackPointParam& Create() const { return setting; }

private:
    MountingAttackPointParam setting;
};

}
