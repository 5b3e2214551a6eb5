/*
 * Makes the local player jump and shares skill charge with him, then throws one whole shield of
 * the boss at him.
 */
#include "game/bosses/bounce.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/player_actions.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/skill_gifts.h"

namespace Orvane {

void Bounce(const Component& boss, float charge, float shield)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    party->Actions().ForceJump();
    Own<SkillGifts>().Share(*party, charge);
    // The search starts at the controller, so it doesn't matter which part of the boss was passed
    // in.
    const auto shields = boss.GetInParent<EnemyController>()->Self().GetAllInChildren<WeaknessPoint>();
    const auto whole =
        std::ranges::find_if(shields, [](const auto& one) { return one->IsShown() && !one->IsBroken(); });
    // With every shield hidden or broken, the jump and the charge still count.
    if (whole == shields.end()) return;
    (*whole)->ThrowAt(ShownPlace(party->Self()), party->CurrentStatus().Value()->GetAttributes());
    (*whole)->ForceAddValue(shield);
}

}
