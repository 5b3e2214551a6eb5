#include "game/enemies/enemy_attackable.h"

namespace Orvane {

FIELDS(EnemyAttackable, Interval, SpawnSFXParam)

void EnemyAttackable::OnCreate()
{
    SkillArea::OnCreate();
    if (Interval == 0) Interval = 2;
}

void EnemyAttackable::OnHit(const Ref<Collider>& collider, const Ref<Entity>& other)
{
    if (_pauses.Begin(Target(other), Interval)) Hit(collider, other);
}

}
