/*
 * Puts a trap half a unit above the given spot, hangs it on the stage root, starts its effect and
 * sound, and limits its life.
 */
#include "game/enemies/attacks/installation_attack_trap.h"

#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(InstallationAttackTrap, BASE(EnemyAttackable), StartEffect)

void InstallationAttackTrap::Spawn(const Vector3& position, float lifeTime)
{
    constexpr float aboveGround = 0.5f;
    Place().SetWorldPosition(position + Vector3::Up * aboveGround);
    Self().SetParent(&RunCoordinator::Instance().StageRoot());
    if (StartEffect) StartEffect->SetActive(true);
    PlaySFX(SpawnSFXParam, life);
    Destroy(lifeTime);
}

}
