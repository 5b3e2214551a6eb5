#pragma once

#include <string>
#include <vector>

#include "framework/names.h"

namespace Orvane {

struct UserCharacter;

// Which characters have something to do on the growth screens.
struct UserBadge {
    std::vector<std::string> CanReleasePanelCharacterIDs;
    std::vector<std::string> CanStrengthCharacterIDs;

    bool IsActiveHomeCharaBadge() const;
    bool CanReleasePanel(const std::string& characterID) const;
    bool CanGrowth(const std::string& characterID) const;
};

struct ReleasePanel {
    std::string PanelID;
};

// The growth board of one character, made anew from the character and the badges whenever they change.
struct UserCharacterGrowthBoard {
    UserCharacterGrowthBoard() = default;
    UserCharacterGrowthBoard(const UserCharacter& character, const UserBadge& badge);

    std::string CharacterID;
    std::vector<ReleasePanel> ReleasePanels;
    bool CanRelease = false;

    bool IsReleased(const std::string& panelID) const;
};

}
