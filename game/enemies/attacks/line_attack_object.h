#pragma once

#include "game/enemies/attacks/marked_attack.h"

namespace Orvane {

// Strikes one range for a while.
class LineAttackObject : public MarkedAttack {
public:
    void Initialize(const CourseArea& area, const EnemyAttackRange& range, AttackTimes times, float hitTime);
    void StayUntil(float blow);  // a sign, seconds from itself to what it tells of
    void BeKnown();              // its enemy alone tells where it will be

protected:
    bool OnStrike(float seconds) override { return seconds < _hitTime; }

private:
    Ref<Entity> Hint;  // what one sees of the omen, for whom it is new
    float _hitTime = 0;
};

// Who is hit gets snow on his head as well.
class SnowBallAttackObject : public LineAttackObject {
public:
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override;

private:
    int SnowAddLevel = 1;
    Pauses _snowPauses;
};

// Goes over the ground from range to range, at the times that they name. All of the way is marked before.
class HorizontalMoveAttackObject : public MarkedAttack {
public:
    void Initialize(const LaneMovement& attacker, const AttackTimes& times,
                    const std::vector<EnemyAttackRange>& ranges);

protected:
    bool OnStrike(float seconds) override;
    void OnDestroy() override;

private:
    struct Stop {
        Vector3 center;
        float time;
    };
    std::vector<Stop> _way;
    bool _hasBegun = false;
};

}
