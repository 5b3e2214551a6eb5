/*
 * Ties an action to the behaviour that owns it and leads its subclasses to the enemy, its motions
 * and its skills. Initialize must come first, since Parent, Enemy and View all go through the
 * pointer it sets. A skill action unpacks its parameter, looks up the skill, counts and voices the
 * attack, and hands over to SkillAction, at once or after a warning.
 */
#include "game/enemies/ai/enemy_action.h"

#include "engine/core/exception.h"
#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "game/data/helpers/streams.h"
#include "game/data/models/enemy.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

FIELDS(EnemyAction)
FIELDS(EnemySkillAction, SkillNumber, SkillVoice, WarnTime)

void EnemyAction::Initialize(CustomizableBehaviour& parent) { _parent = &parent; }
CustomizableBehaviour& EnemyAction::Parent() const { return *_parent; }
EnemyController& EnemyAction::Enemy() const { return Parent().EnemyController(); }
Ref<MotionControllerBase> EnemyAction::View() const { return Parent().MotionController(); }

// Whoever waits must go on, also behind a motion that its figure can't do, or one that goes round for ever. Who has
// been taken away meanwhile does nothing more.
Stream<Unit> EnemyAction::PlayAndWait(const std::string& motion, int priority) const
{
    const auto progress = motion.empty() || !View() ? nullptr : View()->PlayAction(motion, priority);
    if (!progress) return ReturnUnit();
    const float once = View()->GetActionDuration(motion);
    // Whichever comes first ends the wait, so a looping motion of 2 seconds lets go after 2. The
    // empty Finally is there for its capture, which holds the progress as long as the stream.
    return Merge(EtcHelper::Flagged(progress->IsCompleted), Timer(once).ToUnit())
        .First([self = Ref<CustomizableBehaviour>(_parent)](Unit) { return bool(self); })
        .Finally([progress] {});
}

void EnemySkillAction::Initialize(CustomizableBehaviour& parent)
{
    EnemyAction::Initialize(parent);
    SkillInitialize();
}

Stream<bool> EnemySkillAction::Action(const ActionParam& param)
{
    const auto [index, inner] = EnemySkillActionParam::Unpack(param);
    // A negative index stands for the action's own SkillNumber; 0 is already a skill of the enemy.
    const auto* skill = Enemy().GetSkill(index < 0 ? SkillNumber : index);
    if (!skill) throw ArgumentException("the enemy has no such skill");
    // Counted after the check, so that a missing skill doesn't count, and before SkillAction,
    // which may ask for it.
    ++_timesDone;
    PlayAttackSFX({SkillVoice.VoiceName, SkillVoice.WaitTime});
    if (WarnTime <= 0) return SkillAction(inner, *skill->SkillData);
    if (View()) View()->PlayAction("warn", 1);
    return Timer(WarnTime).FlatMap(
        [this, inner, data = skill->SkillData](std::int64_t) { return SkillAction(inner, *data); });
}

}
