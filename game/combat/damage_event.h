#pragma once

#include "engine/object/object.h"
#include "game/combat/damage_info.h"

namespace Orvane {

class Status;

// What one attack does to one taker. Damage over time and falls have neither dealer nor taker.
struct DamageEvent {
    Ref<Status> Dealer;
    Ref<Status> Taker;
    std::vector<DamageInfo> Infos;  // one for each hit
};

// Whoever can take damage.
class IDamageApplicable {
public:
    virtual ~IDamageApplicable() = default;
    virtual void ApplyDamage(const DamageEvent& event) = 0;
};

namespace DamageEventExtensions {

// The same event with other amounts: one for all hits, or one for each.
DamageEvent ChangeDamage(const DamageEvent& event, std::int32_t damage);
DamageEvent ChangeDamage(const DamageEvent& event, const std::vector<std::int32_t>& damages);

}

}
