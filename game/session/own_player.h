#pragma once

#include <string>

#include "game/data/user/user_character.h"
#include "game/session/property_table.h"

namespace Orvane {

// What the others are told of this device's player.
struct OwnPlayer {
    static OwnPlayer Now();

    std::string Name;
    std::string UserID;
    OwnedCharacter Leader;
    OwnedCharacter Assist1;
    OwnedCharacter Assist2;

    PropertyTable Properties() const;
};

}
