/*
 * A boss's great attack runs as several streams side by side and ends when the last of them is
 * over. Stage places and arms everything, then waits for the motion, the mark, the effects, the
 * derived class's Strike and either the wave or the rope. PlaceArea comes before them, since they
 * work from the _front, _depth and _behind that it sets. However it ends, one clean-up hides and
 * disarms what was shown and calls OnReset. The derived classes add a flash, a dive that can
 * outlast the attack, or a timeline.
 */
#include "game/bosses/actions/special_attack_action.h"

#include <algorithm>

#include "engine/animation/timeline.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/great_wave.h"
#include "game/bosses/hyakusoku/skipping_rope.h"
#include "game/data/models/enemy.h"
#include "game/enemies/attacks/marked_attack.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/timeline_kinds.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(SpecialAttackBase, BASE(AttackAction), AoEObj, Attackable, Scene, Rope, Echo, MostEchoes, EchoTime,
       FrontPosition, Beyond, EffectAttackTime, StartAoETime, Lasts)
FIELDS(SpecialAttackAction, BASE(SpecialAttackBase), EffectTime, IsFlash, FlashColor, FlashFadeInTime, FlashFadeOutTime)
FIELDS(MechaSharkSpecialAttack, BASE(SpecialAttackAction), CurveX, CurveY, CurveZ, DiveDistance, MoveSecnd, Depth,
       Blackout, FinishActionName, StartFinalActionSecond)
FIELDS(SpecialAttackTimelineAction, BASE(SpecialAttackBase), Timeline)

// ---- The ground and the wave ----

Stream<bool> SpecialAttackBase::SkillAction(const ActionParam&, const Models::SkillData& skill) { return Stage(skill); }

// Takes the skill by value, because the coroutine goes on after SkillAction has returned, when the
// caller's reference may no longer hold.
Flow<bool> SpecialAttackBase::Stage(Models::SkillData skill)
{
    // Runs when the coroutine is left, also if it is called off between two waits, so neither wave
    // stays armed.
    const Scoped end(Subscription::Of([this] {
        AoEObj->Self().SetActive(false);
        Attackable->Self().SetActive(false);
        Attackable->Disarm();
        if (Scene) Scene->SetActive(false);
        if (Echo) Echo->SetActive(false);
        if (Echo) Echo->Get<GreatWave>()->Disarm();
        OnReset();
    }));
    PlaceArea();
    Attackable->Arm(skill, Enemy().Self());
    if (Echo) Echo->Get<GreatWave>()->Arm(SkillOfEcho(skill), Enemy().Self());
    ShowWeight(AoEObj->Self(), skill, Enemy());
    AoEObj->Blinks = true;
    const float markAfter = MarkAfter(StartAoETime, EffectAttackTime);
    // Counted from when the mark appears: 2 seconds until the hit and a mark after 0.5 leave 1.5.
    AoEObj->StrikesAfter = EffectAttackTime - markAfter;
    AoEObj->Self().SetActive(markAfter <= 0);
    if (Scene) Scene->SetActive(true);
    PlayAttackSFX(ActionSFXParam);
    const auto motion = After(StartActionTime, [this] { View()->PlayAction(ActionName, 1); });
    const auto mark = After(markAfter, [this] { AoEObj->Self().SetActive(true); });
    co_await WaitAll(motion, mark, PlayEffects(), Strike(), Stream<Unit>(Rope ? TurnRope() : SendWave()));
    co_return true;
}

// Perhaps weaker than the wave itself: a skill that no action performs, aimed at the echo's name.
const Models::SkillData& SpecialAttackBase::SkillOfEcho(const Models::SkillData& own) const
{
    const auto& skills = Enemy().Emy()->Skills;
    const auto weaker = std::ranges::find(skills, Echo->Name(), &Models::EnemySkillData::AttackParamName);
    return weaker == skills.end() ? own : *weaker->SkillData;
}

// Lays the red ground from the boss back to behind the party. With his front at 120, the base at
// 100, a backward limit of 3 and Beyond 5, _behind is 8, the rear 92 and _depth 28, and the mark's
// centre lies 14 before the rear.
void SpecialAttackBase::PlaceArea()
{
    const auto& run = RunCoordinator::Instance();
    const float front = LaneMovement().Position() + FrontPosition;
    _behind = run.MoveLimitBackward() + Beyond;
    const float rear = run.BasePosition() - _behind;
    const int lanes = PlayerLaneCount(LaneMovement());
    const auto middle = MiddleOf(std::max(0.0f, rear), 0, lanes);
    if (!middle) return;
    _depth = std::max(0.0f, front - rear);
    _front = *middle + Vector3::Forward * _depth;
    Mark(*AoEObj, {*middle + Vector3::Forward * (_depth / 2), LaneWidth * static_cast<float>(lanes), _depth});
}

// However far away he stands, and however far ahead the party here runs, it takes as long. Behind it the ground is
// free.
Flow<Unit> SpecialAttackBase::SendWave()
{
    constexpr float way = WarningArea::Deep_Time;
    co_await Timer(EffectAttackTime - way);
    const auto party = RunCoordinator::Instance().MyPlayer();
    const float ahead = party ? party->LaneMovement().Position() - RunCoordinator::Instance().BasePosition() : 0;
    // The speed brings it to the party's middle in Deep_Time: with _depth 28 and _behind 8 it has
    // 20 units to go. A player 5 ahead of the middle would meet it a quarter too early, so it
    // starts that much later. For one 5 behind, the loop starts 5 units down the way instead.
    // Either way it arrives at EffectAttackTime, which must therefore not be shorter than
    // Deep_Time.
    const float speed = std::max(1.0f, _depth - _behind) / way;
    co_await Timer(std::max(0.0f, ahead / speed));
    const float marked = AoEObj->Length, tail = Lasts * speed;
    Attackable->Begin(_front, AoEObj->Width, tail);
    for (float gone = std::max(0.0f, -ahead); gone < _depth + tail; gone += speed * physicsStep) {
        Attackable->MoveTo(_front - Vector3::Forward * gone);
        // Ground is freed only when the tail has left it too: of 28 marked units, with a tail of
        // 4, 22 are still red when the front has gone 10.
        AoEObj->Length = std::clamp(marked - gone + tail, 0.0f, marked);
        co_await EveryPhysicsStep();
    }
    AoEObj->Self().SetActive(false);
    Attackable->Self().SetActive(false);
    // One echo the first time, two the second, and so on up to MostEchoes. Without an Echo the
    // count stays 0 and the loop below does nothing.
    if (Echo) _echoes = std::min(_echoes + 1, MostEchoes);
    for (int i = 0; i < _echoes; ++i) co_await SendEcho();
}

// One moment decides, however far the party has run meanwhile: that in which one sees it below the feet.
Flow<Unit> SpecialAttackBase::TurnRope()
{
    constexpr float before = 0.1f;
    co_await Timer(EffectAttackTime - before);
    const auto feet = [this] {
        const auto party = RunCoordinator::Instance().MyPlayer();
        return party ? party->Place().WorldPosition() : _front;
    };
    Attackable->Begin(feet(), AoEObj->Width);
    while (!Rope->HasPassed()) {
        // Set anew at each physics step, so it can hurt only while the rope is at the feet, though
        // it has begun a little before.
        Attackable->Self().SetActive(Rope->IsAtFeet());
        Attackable->MoveTo(feet());
        co_await EveryPhysicsStep();
    }
    AoEObj->Self().SetActive(false);
    Attackable->Self().SetActive(false);
}

// The ground blinks anew, as far as one sees it come, and whoever has leapt once leaps again.
Flow<Unit> SpecialAttackBase::SendEcho()
{
    const auto echo = Echo->Get<GreatWave>();
    constexpr float way = WarningArea::Deep_Time, ahead = 5;
    // Measured from the rear, so the party's middle is _behind units away and is reached after
    // Deep_Time. It runs 5 units past it, but not beyond where the first wave began.
    const float reach = std::min(_depth, _behind + ahead), speed = std::max(1.0f, _behind / way);
    const Vector3 rear = _front - Vector3::Forward * _depth;
    const auto mark = [&](float gone) {
        // Only what still lies before the echo stays marked: with a reach of 13 and 3 gone, 10 are
        // left, centred 8 from the rear.
        const float left = reach - gone;
        Mark(*AoEObj, {rear + Vector3::Forward * (gone + left / 2), AoEObj->Width, left});
    };
    mark(0);
    AoEObj->StrikesAfter = EchoTime;
    AoEObj->Self().SetActive(true);
    co_await Timer(EchoTime - way);
    echo->Begin(rear, AoEObj->Width);
    for (float gone = 0; gone < reach; gone += speed * physicsStep) {
        echo->MoveTo(rear + Vector3::Forward * gone);
        mark(gone);
        co_await EveryPhysicsStep();
    }
    AoEObj->Self().SetActive(false);
    echo->Self().SetActive(false);
}

// ---- With a light ----

Stream<Unit> SpecialAttackAction::Strike()
{
    // The flash must follow the hit: with the wave due at 2 seconds it begins at 2.1.
    constexpr float later = 0.1f;
    return WaitAll(After(EffectAttackTime + later, [this] { Flash(); }), Timer(StartEffectTime + EffectTime));
}

void SpecialAttackAction::Flash()
{
    if (!IsFlash) return;
    RunCoordinator::Instance().Events.Flash.OnNext(
        {.FadeColor = FlashColor, .FadeInTime = FlashFadeInTime, .FadeOutTime = FlashFadeOutTime});
    // Tied to this component and not to the running attack, so it can still come after the attack
    // was called off. OnFlashFadeIn has to bear that.
    Timer(FlashFadeInTime).Subscribe([this](std::int64_t) { OnFlashFadeIn(); }).AddTo(this);
}

// ---- He dives ----

Stream<Unit> MechaSharkSpecialAttack::Strike()
{
    _elapsed = 0;
    _isBelow = false;
    _figure = View();
    _aura = Enemy().Self().Find("AuraParent");
    if (_aura) _aura->SetActive(false);
    if (Blackout) Blackout->SetActive(TimesDone() > 1);
    // Not among the streams that Stage waits for. It is kept in _finish so that StayBelow and
    // Return can stop it before he comes up.
    _finish = After(StartFinalActionSecond, [this] { _figure->PlayAction(FinishActionName, 1); }).Subscribe();
    return SpecialAttackAction::Strike();
}

void MechaSharkSpecialAttack::OnUpdate()
{
    // Below 0 nothing writes his position, which leaves him where StayBelow or Return has put him.
    if (_elapsed < 0 || MoveSecnd <= 0) return;
    _elapsed += Time().delta;
    const float share = Clamp01(_elapsed / MoveSecnd);
    // Towards the party is negative z: a DiveDistance of 14 and a CurveZ of 0.5 put him at -7.
    _figure->Place().position = {CurveX.Evaluate(share), CurveY.Evaluate(share),
                                 -DiveDistance * CurveZ.Evaluate(share)};
}

void MechaSharkSpecialAttack::StayBelow()
{
    // Return has already set this below 0 if the attack ended before the screen was white. Without
    // the check he would sink after it, with nobody to call him back.
    if (_elapsed < 0) return;
    _elapsed = -1;
    _isBelow = true;
    _finish.Clear();
    _figure->Place().position = {0, -Depth, 0};
    if (Blackout) Blackout->SetActive(true);
}

// He has been called off in the middle of it.
void MechaSharkSpecialAttack::OnReset()
{
    // Once he is below, the end of the attack leaves him there in the dark, until somebody calls
    // Return.
    if (!_isBelow) Return();
}

// Also when he himself is gone.
void MechaSharkSpecialAttack::Return()
{
    _elapsed = -1;
    _isBelow = false;
    _finish.Clear();
    if (_figure) _figure->Place().position = {};
    if (_aura) _aura->SetActive(true);
    if (Blackout) Blackout->SetActive(false);
}

// ---- A timeline directs ----

Stream<Unit> SpecialAttackTimelineAction::Strike()
{
    // Deferred, so that the timeline plays when Stage begins to wait for it and not when the
    // stream is made. Its first stop ends the stream.
    return Defer([this] {
        Timeline->Play();
        return Timeline->OnStopped().First();
    });
}

void SpecialAttackTimelineAction::OnNotify(const Marker& marker)
{
    // Other kinds of markers give null here and are passed over.
    const auto* flash = dynamic_cast<const FlashSignal*>(&marker);
    if (flash) RunCoordinator::Instance().Events.Flash.OnNext(flash->Param);
}

void SpecialAttackTimelineAction::OnReset() { Timeline->Stop(); }

}
