#pragma once

#include <vector>

#include "game/data/tables/quest_tables.h"
#include "tools/month/account.h"

// How strong somebody's heroes are, and which three of them he picks.
namespace tools {

using Heroes = std::vector<Orvane::OwnedCharacter>;

// Whom he raises: whom he could make strongest with the bells that he has. Who lacks them has to wait for his turn.
Heroes Favourites(const Account& account);

// With whom he runs, whoever may be the strongest one day.
Heroes Strongest(const Account& account);
int Power(const Account& account);  // of these three together

// Whom he sends into a quest that has beaten him so many times.
Heroes PartyFor(const Account& account, const Orvane::Models::QuestMasterCatalogue::MasterData& quest, int defeats);

// Bells lead a hero to his next 限界突破, and what is more than that to the next burst.
int BellsFor(const Account& account, const Orvane::UserCharacter& hero);  // that he has
int BellsForAllSteps(const Orvane::UserCharacter& hero);                  // that are still needed

}
