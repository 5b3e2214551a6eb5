#include "game/player/projectile_attack.h"

#include "engine/animation/particle_system.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(ProjectileAttack, ChargeEffect, LoopEffect, _collider, ChargeTime, LifeTime, Speed)

namespace {

void Show(const Ref<Entity>& effect, bool isShown)
{
    const auto particles = effect ? effect->GetInChildren<ParticleSystem>() : Ref<ParticleSystem>();
    if (particles) isShown ? particles->Restart() : particles->Stop();
}

}

void ProjectileAttack::SetUp(Character& owner, float offset, int lanes)
{
    _lanes = lanes;
    _owner = &owner;
    _offset = offset;
}

void ProjectileAttack::Spawn() { _flight = Fly().Subscribe(); }

Flow<Unit> ProjectileAttack::Fly()
{
    Reset();
    _lane = _owner->Parent().CurrentLaneIndex() + _lanes;
    MoveTo(PartyPosition() + _offset);
    if (!_owner->Parent().IsRemote()) _collider->SetActive(true);

    Show(ChargeEffect, true);
    for (float time = 0; time < ChargeTime; time += Time().delta) {
        co_await EveryPhysicsStep();
        MoveTo(PartyPosition() + _offset);
    }
    Show(ChargeEffect, false);
    Show(LoopEffect, true);
    float distance = PartyPosition() + _offset;
    for (float time = 0; time < LifeTime; time += Time().delta) {
        co_await EveryPhysicsStep();
        MoveTo(distance += Speed * Time().delta);
    }
    Reset();
}

void ProjectileAttack::Reset() const
{
    Show(ChargeEffect, false);
    Show(LoopEffect, false);
    _collider->SetActive(false);
}

float ProjectileAttack::PartyPosition() const { return _owner->Parent().LaneMovement().Position(); }

void ProjectileAttack::MoveTo(float distance) const
{
    Place().SetWorldPosition(RunCoordinator::Instance().Stage().GetCoord(distance, Lane::FilterType::Player, _lane));
}

}
