#include "engine/core/curve.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/enemies/actions/attack_action.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/attacks/flying_attack.h"

namespace Orvane {

// Waits until the party is near, gathers itself, and drops; where it lands it hurts. In its fall nothing touches it.
class DropAttackAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Attack(skill); }
    Flow<bool> Attack(Models::SkillData skill);
    Flow<Unit> Drop(Models::SkillData skill);
    void Land(const Models::SkillData& skill);

    float AttackStartDistance = 0;  // before the pace maker
    Curve BeforeDropMove;           // its speed upwards while it gathers itself, over its share of that time
    float BeforeDropTime = 0;
    float DropSpeed = 0;
    SpawnAttackObject::SpawnAttackParam Param;
};

FIELDS(DropAttackAction, BASE(AttackAction), AttackStartDistance, BeforeDropMove, BeforeDropTime, DropSpeed, Param)

namespace {

template<class F> Stream<Unit> Until(F isSo) { return Poll(std::move(isSo)).IsTrue().First().ToUnit(); }

}

Flow<bool> DropAttackAction::Attack(Models::SkillData skill)
{
    PlayAttackSFX(ActionSFXParam);
    co_await Until([this] { return Parent().Place().WorldPosition().z <= AttackStartDistance; });
    const Stream<Unit> motion = PlayMotion(), drop = Drop(skill);
    co_await WaitAll(motion, drop);
    co_return true;
}

// Its own mover finds the ground.
Flow<Unit> DropAttackAction::Drop(Models::SkillData skill)
{
    co_await Timer(StartActionTime);
    const auto speed = std::make_shared<float>(0.0f);
    const double start = Time().game;
    Parent().OverrideUpdaterY([speed] { return *speed; });
    co_await Until([this, speed, start] {
        const float share = BeforeDropTime > 0 ? static_cast<float>(Time().game - start) / BeforeDropTime : 1;
        *speed = BeforeDropMove.Evaluate(Clamp01(share));
        return share >= 1;
    });
    *speed = -DropSpeed;
    Parent().DisableCollider();
    const Scoped end(Subscription::Of([this, self = Ref<EnemyController>(&Enemy())] {  // also when it is gone itself
        if (self && !self->IsDead()) Parent().EnableCollider();
    }));
    co_await Until([this] { return Parent().IsGrounded(); });
    Land(skill);
}

void DropAttackAction::Land(const Models::SkillData& skill)
{
    auto& made = SpawnAttack<SpawnAttackObject>(SpawnObject, skill, Enemy());
    made.Place().SetWorldPosition(Parent().Place().WorldPosition());
    made.Initialize(Param);
}

}
