/*
 * Lets a debuff hunt one player over the cells of lanes and lines. After Initialize it drifts in
 * from its source, if it was given one, until the hit time; then its collider is on and it goes
 * from cell to cell after the party. Cells are turned into world places anew in each step, because
 * the run's base position is part of them. It ends through ResetAttack, when its hit time is over
 * or when called from outside.
 */
#include "game/enemies/attacks/tracking_debuff_object.h"

#include "engine/core/numbers.h"
#include "engine/physics/body.h"
#include "engine/rx/time.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(TrackingDebuffObject, BASE(EnemyDeBuffable), Rigidbody, TrackingCollider, StartEffect, LoopEffect, EndEffect,
       EndTime)
FIELDS(TrackingDebuffObject::Times, StartEffectTime, StartHitTime, HitTime, MoveTimePerSquare)

void TrackingDebuffObject::Initialize(const Times& times, Cell start, int trackingPlayerIndex)
{
    _times = times;
    _from = _to = start;
    Rigidbody->PlaceAt(PlaceOf(start, Place().WorldPosition()));
    TrackingCollider->SetEnabled(false);
    PlaySFX(SpawnSFXParam, life);
    for (const auto& player : RunCoordinator::Instance().Players()) {
        // If no player has this index the target stays unset, and the debuff remains on its first
        // cell.
        if (player && player->MemberIndex() == trackingPlayerIndex) TargetPlayer = player;
    }
}

void TrackingDebuffObject::RiseFrom(const Vector3& source)
{
    _source = source;
    // Belongs after Initialize, which would put it on its cell again.
    Rigidbody->PlaceAt(source);
}

void TrackingDebuffObject::Drift(float share)
{
    if (!_source) return;
    const Vector3 to = PlaceOf(_from, *_source);
    // Eased, so that it starts and arrives gently: a quarter of the time covers about 0.16 of the
    // way. The added height is 0 at both ends and 0.25 halfway.
    const float eased = share * share * (3 - 2 * share);
    Rigidbody->MoveTo(Lerp(*_source, to, eased) + Vector3::Up * (share * (1 - share)));
}

void TrackingDebuffObject::OnPhysicsStep()
{
    if (_hasEnded) return;
    _elapsed += Time().delta;
    // StartHitTime counts from the start of the effect, so 1 s and 0.5 s make it hit at 1.5 s.
    // Drift divides by this sum only while less time has passed, so never by zero.
    const float hit = _times.StartEffectTime + _times.StartHitTime;
    if (_elapsed >= _times.StartEffectTime) StartEffect->SetActive(true);
    if (_elapsed < hit) return Drift(_elapsed / hit);
    LoopEffect->SetActive(true);
    TrackingCollider->SetEnabled(true);
    Chase(Time().delta);
    if (_elapsed >= hit + _times.HitTime) ResetAttack();
}

void TrackingDebuffObject::Chase(float seconds)
{
    // Chooses anew only once it has arrived, so a party that turns away meanwhile doesn't bend the
    // move under way. On the party's own cell both ends are equal and no time adds up.
    if (_from == _to && TargetPlayer) _to = NextTo(*TargetPlayer);
    if (_from != _to) _moved += seconds;
    // Without a move time each step covers a whole cell.
    const float share = _times.MoveTimePerSquare > 0 ? _moved / _times.MoveTimePerSquare : 1;
    const Vector3 at = Place().WorldPosition(), from = PlaceOf(_from, at);
    Rigidbody->MoveTo(Lerp(from, PlaceOf(_to, from), share));
    if (share < 1) return;
    _from = _to;
    _moved = 0;
}

TrackingDebuffObject::Cell TrackingDebuffObject::NextTo(const PlayerController& party) const
{
    const int lane = party.CurrentLaneIndex(), line = party.CurrentLineIndex();
    auto next = _from;
    if (lane < next.lane) {
        --next.lane;
    } else if (line < next.line) {
        --next.line;
    } else if (lane > next.lane) {
        ++next.lane;
    } else if (line > next.line) {
        ++next.line;
    }
    return next;
}

Vector3 TrackingDebuffObject::PlaceOf(const Cell& cell, const Vector3& otherwise)
{
    constexpr float apart = 3;
    const auto& run = RunCoordinator::Instance();
    const float distance = run.BasePosition() + apart * static_cast<float>(cell.line);
    const auto* lane = run.Stage().GetLane(distance, Lane::FilterType::Player, cell.lane);
    // Where there is no such lane the caller's place is used; in Chase that is the cell it comes
    // from, so it stays there.
    return lane ? lane->GetCoordFromPosition(distance) : otherwise;
}

void TrackingDebuffObject::ResetAttack()
{
    // May be called again while the end effect plays; the flag lets the ending run once, and also
    // stops the physics steps.
    if (std::exchange(_hasEnded, true)) return;
    TrackingCollider->SetEnabled(false);
    OnExitForced();
    StartEffect->SetActive(false);
    LoopEffect->SetActive(false);
    EndEffect->SetActive(true);
    Destroy(EndTime);
}

}
