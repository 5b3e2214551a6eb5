#pragma once

#include "engine/core/curve.h"
#include "game/enemies/actions/attack_action.h"
#include "game/enemies/enemy_attackable.h"

namespace Orvane {

class WarningArea;

// The boss himself rushes down several lanes at once and leaps back to his place. Only his figure moves; he is still
// where he was. One on two places first leaps to the front.
class ChargingAttackAction final : public AttackAction {
public:
    ActionParam CreateParam(const std::vector<std::int16_t>& playerLanes) const;
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    Flow<bool> Charge(std::vector<std::int16_t> laneOffsets, Models::SkillData skill);
    Flow<Unit> Rush(std::vector<std::int16_t> laneOffsets);  // from the front, through the lanes, and home
    Flow<Unit> Leap(Vector3 from, Vector3 to);
    Flow<Unit> Travel(float seconds, Function<void(float)> place);  // by its share of the way
    void PlaceFigure(const Vector3& from, const Vector3& to, float share, bool isLeap) const;
    void PlaceStrips(const std::vector<std::int16_t>& laneOffsets) const;
    void PlaceColliders(const std::vector<std::int16_t>& laneOffsets, float distance) const;
    float FrontDistance() const;
    float FarDistance() const;
    void ResetAttack() const;

    std::vector<Ref<WarningArea>> AoEObjects;  // one for each lane that it can strike
    std::vector<Ref<BoxCollider>> Colliders;   // likewise, below the Attackable
    Ref<EnemyAttackable> Attackable;
    float StartPosition = 0;   // of the charge, from the boss
    float TargetPosition = 0;  // its end, from the last place that a party can reach
    Curve JumpCurve;           // the height of both leaps
    float JumpTime = 0.5f;
    float ChargingTime = 1;
    std::string JumpActionName, FallActionName, ChargingActionName, ChargingActionLoopName;
    bool IsSpecialAttack = true;  // the lanes blink
    bool IsFlash = false;
    float FlashStartTime = 0;  // after the lanes were marked
    float FlashFadeInTime = 0, FlashFadeOutTime = 0;
};

}
