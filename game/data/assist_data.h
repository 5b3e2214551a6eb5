#pragma once

#include <string>

#include "game/data/user/user_character.h"

namespace Orvane {

// The character of somebody else that comes along on the next run.
struct AssistData {
    std::string UserID;
    std::string UserName;
    bool IsFollow = false;  // the player follows its owner
    OwnedCharacter UserCharacter;

    void Clear() { *this = {}; }
};

}
