#pragma once

#include <string>

#include "game/data/user/user_character.h"

namespace Orvane {

// One player's party as the team screens show it: in a listed room or in one's own.
struct IPlayerInformation {
    OwnedCharacter LeaderCharacter;  // these three may be free places
    OwnedCharacter Assist1Character;
    OwnedCharacter Assist2Character;
    std::string PlayerName;
    int PlayerNo = 0;  // the place in the room

    bool HasData() const { return LeaderCharacter != nullptr; }
    int TotalCP() const;
};

}
