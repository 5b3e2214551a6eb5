#include "game/bosses/bounce.h"

#include <algorithm>

#include "game/bosses/weakness_point.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/player_actions.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

void ShortenRests(PlayerController& party, float share)
{
    for (int i = 0; i < static_cast<int>(party.AllCharacter().size()); ++i) party.AdjustActionSkillTime(-share, i);
}

void Bounce(const Component& boss, float charge, float shield)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    party->Actions().ForceJump();
    ShortenRests(*party, charge);
    const auto shields = boss.GetInParent<EnemyController>()->Self().GetAllInChildren<WeaknessPoint>();
    const auto whole =
        std::ranges::find_if(shields, [](const auto& one) { return one->IsShown() && !one->IsBroken(); });
    if (whole == shields.end()) return;
    (*whole)->ThrowAt(ShownPlace(party->Self()), party->CurrentStatus().Value()->GetAttributes());
    (*whole)->ForceAddValue(shield);
}

}
