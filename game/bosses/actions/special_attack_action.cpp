#include "game/bosses/actions/special_attack_action.h"

#include <algorithm>

#include "engine/animation/timeline.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/enemies/attacks/marked_attack.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/ingame/timeline_kinds.h"
#include "game/motions/motion_controller_base.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(SpecialAttackBase, BASE(AttackAction), AoEObj, Attackable, FrontPosition)
FIELDS(SpecialAttackAction, BASE(SpecialAttackBase), EffectTime, EffectAttackTime, Speed, IsFlash, FlashFadeInTime,
       FlashFadeOutTime)
FIELDS(MechaSharkSpecialAttack, BASE(SpecialAttackAction), CurveX, CurveY, CurveZ, DiveDistance, MoveSecnd,
       FinishActionName, StartFinalActionSecond)
FIELDS(SpecialAttackTimelineAction, BASE(SpecialAttackBase), Timeline, HitTime)

namespace {

constexpr float Behind = 5;     // the last place that a party can reach
constexpr float Height = 0.6f;  // who is in the air at the right moment gets away

}

// ---- The ground ----

Stream<bool> SpecialAttackBase::SkillAction(const ActionParam&, const Models::SkillData& skill) { return Stage(skill); }

Flow<bool> SpecialAttackBase::Stage(Models::SkillData skill)
{
    const Scoped end(Subscription::Of([this] {
        AoEObj->Self().SetActive(false);
        DisableDamage();
        Attackable->Disarm();
        OnReset();
    }));
    PlaceArea();
    Attackable->Arm(skill, Enemy().Self());
    AoEObj->Blinks = true;
    AoEObj->Self().SetActive(true);
    PlayAttackSFX(ActionSFXParam);
    const auto motion = After(StartActionTime, [this] { View()->PlayAction(ActionName, 1); });
    co_await WaitAll(motion, PlayEffects(), Strike());
    co_return true;
}

void SpecialAttackBase::PlaceArea()
{
    const auto& run = RunCoordinator::Instance();
    const float front = LaneMovement().Position() + FrontPosition;
    const float rear = run.BasePosition() - run.MoveLimitBackward() - Behind;
    const int lanes = PlayerLaneCount(LaneMovement());
    const auto middle = MiddleOf(std::max(0.0f, rear), 0, lanes);
    if (!middle) return;
    _depth = std::max(0.0f, front - rear);
    Mark(*AoEObj, {*middle + Vector3::Forward * (_depth / 2), LaneWidth * static_cast<float>(lanes), _depth});
    Attackable->Place().SetWorldPosition(*middle + Vector3::Forward * _depth);
}

void SpecialAttackBase::EnableDamage(float depth)
{
    const float reached = std::min(depth, _depth);
    const auto box = Attackable->Get<BoxCollider>();
    box->size = {AoEObj->Width, Height, reached};
    box->center = {0, Height / 2, -reached / 2};
    Attackable->Self().SetActive(true);
}

void SpecialAttackBase::DisableDamage() const { Attackable->Self().SetActive(false); }

// ---- It rolls ----

Stream<Unit> SpecialAttackAction::Strike()
{
    return WaitAll(After(EffectAttackTime, [this] { Begin(); }), Timer(StartEffectTime + EffectTime));
}

void SpecialAttackAction::Begin()
{
    _struck = 0;
    if (!IsFlash) return;
    RunCoordinator::Instance().Events.Flash.OnNext({.FadeInTime = FlashFadeInTime, .FadeOutTime = FlashFadeOutTime});
    Timer(FlashFadeInTime).Subscribe([this](std::int64_t) { OnFlashFadeIn(); }).AddTo(this);
}

void SpecialAttackAction::OnPhysicsStep()
{
    if (_struck < 0) return;
    _struck += Speed * Time().delta;
    EnableDamage(_struck);
}

// ---- He dives ----

Stream<Unit> MechaSharkSpecialAttack::Strike()
{
    _elapsed = 0;
    _figure = View();
    _aura = Enemy().Self().Find("AuraParent");
    if (_aura) _aura->SetActive(false);
    _finish = After(StartFinalActionSecond, [this] { _figure->PlayAction(FinishActionName, 1); }).Subscribe();
    return SpecialAttackAction::Strike();
}

void MechaSharkSpecialAttack::OnUpdate()
{
    if (_elapsed < 0 || MoveSecnd <= 0) return;
    _elapsed += Time().delta;
    const float share = Clamp01(_elapsed / MoveSecnd);
    _figure->Place().position = {CurveX.Evaluate(share), CurveY.Evaluate(share),
                                 -DiveDistance * CurveZ.Evaluate(share)};
}

void MechaSharkSpecialAttack::OnReset()
{
    SpecialAttackAction::OnReset();
    Return();
}

// Also when he himself is gone in the middle of it.
void MechaSharkSpecialAttack::Return()
{
    _elapsed = -1;
    _finish.Clear();
    if (_figure) _figure->Place().position = {};
    if (_aura) _aura->SetActive(true);
}

// ---- A timeline directs ----

Stream<Unit> SpecialAttackTimelineAction::Strike()
{
    const auto direct = Defer([this] {
        Timeline->Play();
        return Timeline->OnStopped().First();
    });
    return WaitAll(AsStream(Hurt()), direct);
}

// All of the ground at once, also beyond the timeline's end. One without a flash hurts nobody.
Flow<Unit> SpecialAttackTimelineAction::Hurt()
{
    const bool hasFlashed = co_await Race<bool>({_flash.To(true), Timeline->OnStopped().To(false)});
    if (!hasFlashed) co_return;
    EnableDamage(Depth());
    co_await Timer(HitTime);
    DisableDamage();
}

void SpecialAttackTimelineAction::OnNotify(const Marker& marker)
{
    const auto* flash = dynamic_cast<const FlashSignal*>(&marker);
    if (!flash) return;
    RunCoordinator::Instance().Events.Flash.OnNext(flash->Param);
    _flash.OnNext();
}

void SpecialAttackTimelineAction::OnReset() { Timeline->Stop(); }

}
