/*
 * Gives its gift on the first hit only, after the base class has dealt with the contact, and then
 * swaps its look and removes itself.
 */
#include "game/bosses/actions/boon.h"

#include "engine/app/engine.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(Boon, BASE(EnemyAttackable), Shown, Thanks, Gain)

void Boon::OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other)
{
    if (_isTaken) return;
    EnemyAttackable::OnHit(collider, other);
    _isTaken = true;
    if (const auto party = RunCoordinator::Instance().MyPlayer()) Own<SkillGifts>().Fill(*party, Gain);
    constexpr float thanked = 0.8f;
    if (Shown) Shown->SetActive(false);
    if (Thanks) Thanks->SetActive(true);
    // Thanks stays in view for this long; _isTaken turns away further hits meanwhile.
    Destroy(thanked);
}

}
