#pragma once

#include <string>

#include "service/game/call.h"

// The characters that a player owns.
namespace service {

void GiveCharacter(Call& call, const std::string& id);  // an owned one becomes an item for its burst

// Sets aside who has no master row (any more), because the game can't show him, and brings back who has one again.
void SortCharacters(Call& call);

// What can be done with each character now, and where the screens show a mark for it.
void MarkCharacters(Call& call);

}
