/*
 * Sizes a blow and its edge, moves it in physics steps and decides on touch whether the party is
 * missed, carried or struck. Begin comes first, since it sets size, place and flag.
 */
#include "game/bosses/actions/great_wave.h"

#include "engine/physics/body.h"
#include "game/bosses/flattens.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(GreatWave, BASE(EnemyAttackable), Rigidbody, Collider, Edge, FlatTime)

void GreatWave::Begin(const Vector3& at, float width, float tail)
{
    // Kept from the first Begin, because the next line overwrites the depth. Otherwise tails would
    // add up from one use to the next.
    if (_thick <= 0) _thick = Collider->size.z;
    Collider->size = {width, Collider->size.y, _thick + tail};
    // With a thickness of 1 and a tail of 4 the box reaches from -0.5 to 4.5.
    Collider->center.z = tail / 2;
    Edge->Width = width;
    _hasStruck = false;
    Rigidbody->PlaceAt(at);
    Self().SetActive(true);
    if (FlatTime <= 0) return;
    _felt = RunCoordinator::Instance().Events.DamageEvent.Subscribe([this](const InGameEvents::DamageEventParam& hit) {
        if (Self().IsActive() && hit.IsActiveKnockBack && hit.Sender) LieFlat(*hit.Sender, FlatTime);
    });
}

void GreatWave::MoveTo(const Vector3& at)
{
    Rigidbody->MoveTo(at);
    FollowGround(*Rigidbody, *Collider);
}

void GreatWave::OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party->IsGrounded()) return;
    // Leaves before the flag is set, so being carried doesn't count as struck.
    if (party->CurrentLaneIndex() == SoftLane) return _carries.OnNext({});
    _hasStruck = true;
    EnemyAttackable::OnHit(collider, other);
}

}
