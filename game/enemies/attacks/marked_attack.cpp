/*
 * Carries a ground attack from its warning to its end. Begin places the object, sizes the collider
 * and lays the mark; from then on each physics step adds up time, shows the effect when due and
 * picks the state, which switches mark and collider together. Once all parts have begun, the
 * derived class decides through OnStrike how long it lasts, and End then hides everything but the
 * effect and delays the removal.
 */
#include "game/enemies/attacks/marked_attack.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(AttackTimes, StartEffectTime, StartAoETime, StartHitTime)
FIELDS(MarkedAttack, BASE(EnemyAttackable), Rigidbody, Collider, AoEObj, Omen, AttackEffects, LandSFXParam, FadeTime,
       Signs, SignTime)

namespace {

// Where nobody can stand before it any more the red may go on, for one looks ahead.
CourseArea Foreseen(CourseArea area)
{
    constexpr float foremost = 1.5f * LineDepth, ahead = 5.5f;
    constexpr float rounding = 0.01f;  // far along a course
    const float end = area.center.z + area.depth / 2, more = foremost + ahead - end;
    // Marks that end short of the foremost line stay as they are. Others reach on to 5.5 beyond
    // it: if that line is at 4.5, a mark ending at 6 gets 4 more. Moving the center by half of
    // that keeps the near edge in place.
    if (end < foremost - rounding || more <= 0) return area;
    area.center.z += more / 2;
    area.depth += more;
    return area;
}

}

void Mark(WarningArea& mark, const CourseArea& area)
{
    // Only what lies before Last_Seen counts: an area from -7 to 2 begins at -4 and is 6 long. One
    // wholly behind it gets a length of 0, not a negative one.
    const float far = area.center.z + area.depth / 2, near = std::max(Last_Seen, area.center.z - area.depth / 2);
    mark.Width = area.width;
    mark.Length = std::max(0.0f, far - near);
    mark.Place().SetWorldPosition({area.center.x, area.center.y, near});
}

void MarkedAttack::Begin(const CourseArea& marked, const CourseArea& struck, const AttackTimes& times, int effectIndex)
{
    _times = times;
    _effectIndex = effectIndex;
    _lanes = struck.width / LaneWidth;
    Place().SetWorldPosition(struck.center);
    Collider->size = {struck.width, Collider->size.y, struck.depth};
    Mark(*AoEObj, Foreseen(marked));
    // Ground that blinks towards its blow does so also when it tells late.
    if (AoEObj->StrikesAfter > 0) AoEObj->StrikesAfter = times.StartHitTime - times.StartAoETime;
    // Switches mark and collider off at once, before the first step could let them act.
    ChangeState(State::Hide);
    PlaySFX(SpawnSFXParam, life);
}

void MarkedAttack::MoveTo(const Vector3& center) { Rigidbody->MoveTo(center); }

// While the tutorial holds everybody still, it waits as well.
void MarkedAttack::OnPhysicsStep()
{
    if (_hasEnded || RunCoordinator::Instance().IsStopMotion.Value()) return;
    _elapsed += Time().delta;
    // It can't strike before its mark is due, even if the times say so.
    const float hit = std::max(_times.StartHitTime, _times.StartAoETime);
    const float allBegun = std::max(hit, _times.StartEffectTime);
    if (_elapsed >= _times.StartEffectTime && !std::exchange(_hasEffect, true)) ShowEffect();
    FollowGround(*Rigidbody, *Collider);
    // OnStrike counts from the latest of the three times. If the effect comes after the hit, the
    // ground already hurts before the first call.
    if (_elapsed >= allBegun && !OnStrike(_elapsed - allBegun)) return End();
    ChangeState(_elapsed >= hit ? State::Attack : _elapsed >= _times.StartAoETime ? State::AoE : State::Hide);
}

void MarkedAttack::ChangeState(State state)
{
    if (Omen) Omen->SetActive(state == State::Hide && !_hasEnded);
    // The omen above still follows the real state. A sign never gets past Hide here, so it shows
    // no red, hurts nobody and makes no landing sound.
    if (IsSign()) state = State::Hide;
    if (AoEObj) {
        AoEObj->Self().SetActive(state != State::Hide);
        AoEObj->IsStruck = state == State::Attack;
    }
    Collider->SetEnabled(state == State::Attack);
    if (state == State::Attack && !std::exchange(_hasLanded, true)) PlaySFX(LandSFXParam, life);
}

void MarkedAttack::ShowEffect()
{
    const auto last = static_cast<int>(AttackEffects.size()) - 1;
    // A negative index means the last effect. An empty list or an index past its end shows none.
    const int index = _effectIndex < 0 ? last : _effectIndex;
    if (index < 0 || index > last) return;
    auto& effect = *AttackEffects[static_cast<std::size_t>(index)];
    // What strikes several lanes looks it, and still leaves the party in sight.
    if (const auto drawing = effect.Get<WorldSprite>()) drawing->Size *= 1 + (_lanes - 1) / 2;
    effect.SetActive(true);
}

void MarkedAttack::End()
{
    // Set before the change of state, or Hide would bring the omen back.
    _hasEnded = true;
    ChangeState(State::Hide);
    Self().Destroy(IsSign() ? SignTime : FadeTime);
}

}
