#include "game/enemies/enemy_buffable.h"

namespace Orvane {

FIELDS(EnemyBuffable, Interval)

void EnemyBuffable::HitSkill(const Ref<Collider>& collider, const Ref<Entity>& other)
{
    if (_pauses.Begin(Target(other), Interval)) Hit(collider, other);
}

}
