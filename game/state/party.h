#pragma once

#include <string>
#include <vector>

#include "game/data/user/user_character.h"

namespace Orvane {

// A party as the menus know it: three places, the leader's first. An empty id is a free place.
struct Party {
    std::string Name;
    std::vector<std::string> IDs;

    OwnedCharacter LeaderCharacter() const { return At(0); }
    OwnedCharacter AssistCharacter01() const { return At(1); }
    OwnedCharacter AssistCharacter02() const { return At(2); }
    std::vector<OwnedCharacter> Characters() const;
    int TotalHP() const;
    int TotalCP() const;

private:
    OwnedCharacter At(std::size_t place) const;  // none for a free place or a character without a master row
};

}
