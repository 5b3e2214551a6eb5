/*
 * Decides how long marked attacks strike, and where. One kind holds a single range for a fixed
 * time, and its snow variant also adds snow to the player it hits; the other travels between the
 * centers of several ranges. They hand their areas and times to Begin, after which the base asks
 * OnStrike in each step whether to go on.
 */
#include "game/enemies/attacks/line_attack_object.h"

#include <algorithm>
#include <utility>

#include "engine/core/numbers.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/player/player_controller.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(LineAttackObject, BASE(MarkedAttack), Hint)
FIELDS(SnowBallAttackObject, BASE(LineAttackObject), SnowAddLevel)
FIELDS(HorizontalMoveAttackObject, BASE(MarkedAttack))

void LineAttackObject::Initialize(const CourseArea& area, const EnemyAttackRange& range, AttackTimes times,
                                  float hitTime)
{
    // All three times move by the same amount, so the gaps between them stay. The times are a
    // copy, and the caller's are untouched.
    for (auto* time : {&times.StartEffectTime, &times.StartAoETime, &times.StartHitTime}) *time += range.Time;
    _hitTime = hitTime;
    Begin(area, area, times, range.ActionIndex);
}

// One that went out earlier would look as if the blow had been called off.
void LineAttackObject::StayUntil(float blow)
{
    constexpr float landing = 0.1f;  // it is seen under what comes down on it
    // Counts on _hitTime, so it belongs after Initialize. A blow after 2 s and a hit time of 0.5 s
    // leave the sign for 1.6 s more.
    SignTime = std::max(0.0f, blow + landing - _hitTime);
}

void LineAttackObject::BeKnown()
{
    if (Hint) Hint->SetActive(false);
}

void SnowBallAttackObject::OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other)
{
    const auto player = other->GetInParent<PlayerController>();
    // One pause per target holds back both the hit and the snow, so they come together or not at
    // all.
    if (!player || !_snowPauses.Begin(Target(other), Interval)) return;
    Hit(collider, other);
    player->AccumulateSnow(SnowAddLevel, player->MemberIndex(), true);
}

namespace {

CourseArea Around(const CourseArea& a, const CourseArea& b)
{
    const auto box = Box{a.center, {a.width, 0, a.depth}}.Including(Box{b.center, {b.width, 0, b.depth}});
    return {box.center, box.size.x, box.size.z};
}

}

void HorizontalMoveAttackObject::Initialize(const LaneMovement& attacker, const AttackTimes& times,
                                            const std::vector<EnemyAttackRange>& ranges)
{
    std::optional<CourseArea> first, all;
    for (const auto& range : ranges) {
        const auto area = AreaOf(range, attacker);
        if (!area) continue;
        _way.push_back({area->center, range.Time});
        if (!first) first = area;
        all = all ? Around(*all, *area) : *area;
    }
    // No range gave an area, so there is nothing to begin, and _way stays empty.
    if (!first) return Destroy();
    Begin(*all, *first, times, -1);
    // It goes over the marked ground, which stays where it is.
    AoEObj->Self().SetParent(&RootOfAttacks());
}

void HorizontalMoveAttackObject::OnDestroy()
{
    // The mark hangs on the root of attacks and not on this object, so it has to be removed by
    // hand.
    if (AoEObj) AoEObj->Self().Destroy();
}

bool HorizontalMoveAttackObject::OnStrike(float seconds)
{
    const float time = _way.front().time + seconds;
    // Takes the first stop still to come, which needs the ranges in order of time. With stops at 1
    // s and 3 s, half a second into the strike is 1.5 s, a quarter of the way between them.
    const auto next = std::ranges::find_if(_way, [time](const Stop& stop) { return stop.time > time; });
    const bool isFirst = !std::exchange(_hasBegun, true);
    if (next == _way.end()) {  // it strikes once, however short its way is
        if (isFirst) MoveTo(_way.back().center);
        return isFirst;
    }
    if (next == _way.begin()) return true;
    const auto& from = *std::prev(next);
    MoveTo(Lerp(from.center, next->center, InverseLerp(from.time, next->time, time)));
    return true;
}

}
