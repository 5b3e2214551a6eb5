#include "game/enemies/attacking_behaviour.h"

#include "engine/physics/physics.h"
#include "game/enemies/ai/enemy_action_executor.h"
#include "game/enemies/ai/range_box.h"
#include "game/enemies/enemy_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(AttackingBehaviour, BASE(KnockBackableBehaviour), Attack, ShotInterval)

void AttackingBehaviour::OnInitialize()
{
    SetBehaviour(State::Infight,
                 BehaviourTreeBuilder::Create()
                     .Sequence("一定距離に Player がいたら攻撃する")
                     .WaitCondition("索敵", [this] { return IsInAttackableRange(); })
                     .EnemyAction("攻撃", CreateEnemySkillExecutor(*Attack, *this, Attack->CreateParamCreator(nullptr)))
                     .Wait("発射間隔", ShotInterval)
                     .End());
    ChangeState(State::Infight);
}

bool AttackingBehaviour::IsWithin(float distance) const
{
    constexpr float behind = 10;
    const float ahead = LaneMovement()->Position() - RunCoordinator::Instance().BasePosition();
    return ahead <= distance && ahead > -behind;
}

// ---- Its kinds ----

// A bolt strikes where somebody runs.
class BoltcasterBehaviour final : public AttackingBehaviour {
public:
    bool IsInAttackableRange() const override { return IsWithin(Range); }

private:
    float Range = 0;
};

// Lobs something that leaves a puddle.
class LobberBehaviour final : public AttackingBehaviour {
public:
    bool IsInAttackableRange() const override { return IsWithin(Range); }

private:
    float Range = 0;
};

// Throws straight on at whoever runs on its lane.
class TrapperBehaviour final : public AttackingBehaviour {
public:
    bool IsInAttackableRange() const override { return Range.HoldsPlayer(Self()); }

private:
    RangeBox Range;
};

// Hovers, and drops on whoever passes below.
class HoverdropBehaviour final : public AttackingBehaviour {
public:
    bool IsInAttackableRange() const override { return IsStunby() && Range.HoldsPlayer(Self()); }

protected:
    void HoldPosition() override;
    void OnActionEnded() override
    {
        const bool isLeaving = !KnockBackManager;  // with the scene, one part after the other
        if (!isLeaving && !IsKnockbacking()) HoldPosition();
    }

private:
    bool IsStunby() const { return Height() >= _groundHeight + AttackableHeight; }
    float Height() const { return Place().WorldPosition().y; }

    RangeBox Range;
    float DefaultHeight = 0;     // above the ground where it last stood
    float AttackableHeight = 0;  // from which it drops
    float ReturnSpeed = 0;
    float _groundHeight = 0;
};

FIELDS(BoltcasterBehaviour, BASE(AttackingBehaviour), Range)
FIELDS(LobberBehaviour, BASE(AttackingBehaviour), Range)
FIELDS(TrapperBehaviour, BASE(AttackingBehaviour), Range)
FIELDS(HoverdropBehaviour, BASE(AttackingBehaviour), Range, DefaultHeight, AttackableHeight, ReturnSpeed)

// It begins on the ground, and is there again after each drop and each blow.
void HoverdropBehaviour::HoldPosition()
{
    if (!IsInitialize() || IsGrounded() || _groundHeight == 0) _groundHeight = Height();
    OverrideUpdaterY([this] { return std::min(_groundHeight + DefaultHeight - Height(), ReturnSpeed); });
}

}
