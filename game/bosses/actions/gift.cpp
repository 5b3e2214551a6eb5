/*
 * Lets the first touch count alone: it goes to the base, swaps what is shown and starts the
 * delayed end.
 */
#include "game/bosses/actions/gift.h"

namespace Orvane {

FIELDS(Gift, BASE(EnemyAttackable), Shown, Thanks)

void Gift::OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other)
{
    if (_isTaken) return;
    EnemyAttackable::OnHit(collider, other);
    _isTaken = true;
    constexpr float thanked = 0.8f;
    if (Shown) Shown->SetActive(false);
    if (Thanks) Thanks->SetActive(true);
    Destroy(thanked);
}

}
