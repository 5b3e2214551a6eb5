#pragma once

#include <string>

#include "game/data/tables/character_tables.h"
#include "service/game/call.h"

// The characters that a player owns.
namespace service {

void GiveCharacter(Call& call, const std::string& id);  // an owned one becomes an item for its burst

// Sets aside who has no master row (any more), because the game can't show him, and brings back who has one again.
void SortCharacters(Call& call);

// One of the player's characters, and his row. What a call changes of him is kept when it is answered.
struct Growing {
    UserCharacter& Character;
    const Models::CharacterCatalogue::CharacterMasterData& Row;

    Orvane::Rarity Rarity() const { return static_cast<Orvane::Rarity>(Row.Rarity); }
};
Growing Grow(Call& call, const std::string& id);  // refused for one whom he doesn't own

// What a row of the growth items asks for; refused for a row that there isn't.
void PayStep(Call& call, const std::string& growthItem);

// What a panel of his board asks for. The item for his own burst and that for all of his rarity stand in for each
// other: first goes what is asked for.
void PayPanelMaterial(Call& call, const Growing& growing, const std::string& id, int count);

bool IsReleased(Call& call, const UserCharacter& character, const std::string& panelID);  // the first always is

// What can be done with each character now, and where the screens show a mark for it.
void MarkCharacters(Call& call);

}
