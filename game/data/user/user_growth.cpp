/*
 * Answers which characters have growth to do and builds a character's board. The badge's two lists
 * hold character ids, and a board takes its CanRelease from the first of them.
 */
#include "game/data/user/user_growth.h"

#include <algorithm>

#include "engine/core/fields.h"
#include "game/data/user/user_character.h"

namespace Orvane {

FIELDS(UserBadge, CanReleasePanelCharacterIDs, CanStrengthCharacterIDs)
FIELDS(ReleasePanel, PanelID)
FIELDS(UserCharacterGrowthBoard, CharacterID, ReleasePanels, CanRelease)

bool UserBadge::IsActiveHomeCharaBadge() const
{
    return !CanReleasePanelCharacterIDs.empty() || !CanStrengthCharacterIDs.empty();
}

bool UserBadge::CanReleasePanel(const std::string& characterID) const
{
    return std::ranges::count(CanReleasePanelCharacterIDs, characterID) > 0;
}

bool UserBadge::CanGrowth(const std::string& characterID) const
{
    return std::ranges::count(CanStrengthCharacterIDs, characterID) > 0;
}

// The board is a snapshot: later changes to the character or the badge don't reach it, so it has
// to be built again.
UserCharacterGrowthBoard::UserCharacterGrowthBoard(const UserCharacter& character, const UserBadge& badge)
    : CharacterID(character.ID), CanRelease(badge.CanReleasePanel(character.ID))
{
    for (const auto& id : character.ReleasedPanelIDs) ReleasePanels.push_back({id});
}

bool UserCharacterGrowthBoard::IsReleased(const std::string& panelID) const
{
    // Compares each entry's PanelID; an unknown panel counts as not released.
    return std::ranges::count(ReleasePanels, panelID, &ReleasePanel::PanelID) > 0;
}

}
