#include "game/combat/damage_event.h"

#include <algorithm>

namespace Orvane::DamageEventExtensions {

DamageEvent ChangeDamage(const DamageEvent& event, std::int32_t damage)
{
    auto changed = event;
    for (auto& info : changed.Infos) info.Damage = damage;
    return changed;
}

DamageEvent ChangeDamage(const DamageEvent& event, const std::vector<std::int32_t>& damages)
{
    auto changed = event;
    changed.Infos.resize(std::min(damages.size(), event.Infos.size()));
    for (std::size_t i = 0; i < changed.Infos.size(); ++i) changed.Infos[i].Damage = damages[i];
    return changed;
}

}
