/*
 * Turns repeated stay reports into one Hit per target and one Exit when that target leaves, by
 * remembering in _inside who has been hit; a forced exit empties the list first, then calls
 * ExitForced once.
 */
#include "game/enemies/enemy_debuffable.h"

#include <algorithm>

namespace Orvane {

FIELDS(EnemyDeBuffable, SpawnSFXParam)

void EnemyDeBuffable::HitSkill(const Ref<Collider>& collider, const Ref<Entity>& other)
{
    const auto target = Target(other);
    if (std::ranges::find(_inside, target) != _inside.end()) return;
    _inside.push_back(target);
    Hit(collider, other);
}

void EnemyDeBuffable::ExitSkill(const Ref<Collider>& collider, const Ref<Entity>& other)
{
    if (std::erase(_inside, Target(other)) > 0) Exit(collider);
}

void EnemyDeBuffable::OnExitForced()
{
    if (_inside.empty()) return;
    _inside.clear();
    ExitForced();
}

}
