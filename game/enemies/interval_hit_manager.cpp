/*
 * Filters stay touches into timed hits, with one AttackerSet per attacking collider that holds its
 * rhythm.
 */
#include "game/enemies/interval_hit_manager.h"

#include <algorithm>

#include "engine/physics/collider.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(IntervalHitter, HitInterval)
FIELDS(IntervalHitManager)

void IntervalHitManager::OnTriggerStay(const Touch& touch)
{
    constexpr double untilGone = 0.1;  // seconds without a touch; steps come several to a frame, or none
    auto* set = Find(touch.other);
    if (!set) return;
    const double now = Time().game;
    // Must be read before LastSeen is overwritten.
    const bool hasStayed = now - set->LastSeen < untilGone;
    set->LastSeen = now;
    if (now < set->Next) return;
    // Whoever stayed counts on from the due time, so lateness does not add up: due at 6, hit at
    // 6.02, next at 7 for an interval of 1. A newcomer counts from now.
    set->Next = (hasStayed ? set->Next : now) + set->Interval;
    _hitEvent.OnNext(touch.other);
}

// None: it is no attack.
IntervalHitManager::AttackerSet* IntervalHitManager::Find(const Ref<Collider>& attack)
{
    const auto known = std::ranges::find(_hitterList, attack, &AttackerSet::Collider);
    if (known != _hitterList.end()) return &*known;
    const auto hitter = attack->Self().Get<IIntervalHitter>();
    if (!hitter) return nullptr;
    std::erase_if(_hitterList, [](const auto& set) { return !set.Collider; });
    return &_hitterList.emplace_back(AttackerSet{.Collider = attack, .Interval = hitter->GetInterval()});
}

}
