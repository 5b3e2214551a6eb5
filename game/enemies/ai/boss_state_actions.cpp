/*
 * Actions that a boss carries out on each member once their call has come round. CreateParam packs
 * what the caller knows, and Action unpacks it there. The two for the attribute pass it on to the
 * behaviour and are done at once. AlloutAction runs as a coroutine instead: it waits for a quiet
 * moment, announces the rush through the run's events, and holds the boss down until the rush ends
 * or its time is up.
 */
#include "game/enemies/ai/boss_state_actions.h"

#include "engine/app/engine.h"
#include "engine/rx/combine.h"
#include "engine/rx/flow.h"
#include "engine/rx/time.h"
#include "game/combat/wire_enum.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/skill_wonder.h"
#include "game/run/run_coordinator.h"
#include "game/run/skill_gifts.h"

namespace Orvane {

FIELDS(ChangeWeaknessAction)
FIELDS(ChangeAttributeEffectAction)
FIELDS(AlloutAction, AlloutMinRate, AlloutMaxRate, StunTime)

namespace {

// Goes over the network inside an ActionParam, so Write and Read must handle the same fields in
// the same order.
struct ChangeAttributeParam {
    Models::Attributes Attribute = Models::Attributes::Nothing;
};
void Write(net::Writer& writer, const ChangeAttributeParam& param) { WriteEnum(writer, param.Attribute); }
void Read(net::Reader& reader, ChangeAttributeParam& param) { ReadEnum(reader, param.Attribute); }

}

// ---- Another attribute ----

ActionParam ChangeWeaknessAction::CreateParam(Models::Attributes attribute)
{
    return ActionParam::Of(ChangeAttributeParam{attribute});
}

Stream<bool> ChangeWeaknessAction::Action(const ActionParam& param)
{
    // ChangeAttribute is virtual, so a boss may do more here than set the property.
    Parent().ChangeAttribute(param.Read<ChangeAttributeParam>().Attribute);
    return Return(true);
}

Stream<bool> ChangeAttributeEffectAction::Action(const ActionParam&)
{
    // Does nothing for a behaviour that doesn't override OnReachedFront, but still counts as done.
    Parent().OnReachedFront();
    return Return(true);
}

// ---- Stunned ----

ActionParam AlloutAction::CreateParam(std::int16_t targetPointIndex) { return ActionParam::Of(targetPointIndex); }

// CallEnemyAction runs this on the calling member before the call goes out, so the rates are with
// the manager before the rush starts there.
void AlloutAction::PreAction(const ActionParam&)
{
    auto& manager = EnemyManager::Instance();
    manager.AlloutMinRate = AlloutMinRate;
    manager.AlloutMaxRate = AlloutMaxRate;
}

Stream<bool> AlloutAction::Action(const ActionParam& param)
{
    // The base behaviour has no point for any index, so only one that overrides GetWeaknessPoint
    // gets past this.
    const auto point = Parent().GetWeaknessPoint(param.Read<std::int16_t>());
    if (!point) throw ArgumentException("the boss has no such shield");
    return Rush(point);
}

Flow<bool> AlloutAction::Rush(Ref<Entity> weaknessPoint)
{
    // Runs however the coroutine is left, also when an action of higher priority ends it halfway.
    // View or boss may be gone by then, so both are checked.
    const Scoped end(Subscription::Of([view = View(), boss = Ref<EnemyController>(&Enemy())] {
        if (view && boss) view->PlayAction("idle", -1);
    }));
    // He has been through it before, if he has a face for that.
    if (_rushes++ == 0 || !View()->PlayAction("stun_again", 1)) View()->PlayAction("stun_start", 1);
    EnemyManager::Instance().PlayBossVoice(BossVoiceType::BreakBarrier);
    auto& run = RunCoordinator::Instance();
    // Whoever flies or is thanked just now comes first, and so does what the player reads, or has called to strike him.
    constexpr double skillsAreSeen = 1.5;
    // Limits the wait for skills alone: begun at 100, it ends at 101.5 even if one is still seen.
    // Joy and stop motion hold the rush back for as long as they last.
    const double patience = Time().game + skillsAreSeen;
    const auto isSkillSeen = [&] { return SkillWonder::IsAnySeen() && Time().game < patience; };
    while (Own<SkillGifts>().IsJoyful() || run.IsStopMotion.Value() || isSkillSeen()) co_await NextFrame();
    auto& events = run.Events;
    events.StartRushAttack.OnNext({.Boss = &Enemy().Self(), .WeaknessPoint = weaknessPoint});
    // A rush that nobody leads ends by itself: else he would lie there for ever.
    co_await Race<Unit>(
        {events.EndRushAttack, Timer(StunTime).ToUnit().Do([&events](Unit) { events.EndRushAttack.OnNext(); })});
    co_await PlayAndWait("stun_end", 1);
    co_await NextFrame();
    co_return true;
}

}
