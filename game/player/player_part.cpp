#include "game/player/player_part.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "game/combat/state_manager.h"
#include "game/player/character.h"
#include "game/player/hindrances.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PlayerPart, Player)

RunCoordinator& PlayerPart::Run() { return RunCoordinator::Instance(); }

Character& PlayerPart::At(std::int32_t characterIndex) const
{
    const auto& all = Player->AllCharacter();
    if (!Player->IsInitialized() || characterIndex < 0 || characterIndex >= static_cast<std::int32_t>(all.size())) {
        throw IndexOutOfRangeException("a party has no character " + std::to_string(characterIndex));
    }
    return *all[static_cast<std::size_t>(characterIndex)];
}

bool PlayerPart::IsHindered(bool Hindrance::*in) const
{
    const auto& status = *Player->CurrentStatus().Value();
    return std::ranges::any_of(hindrances, [&](const Hindrance& one) {
        return one.*in && Player->GetStateManager().IsBadStatus(status, one.Status);
    });
}

}
