#pragma once

#include <array>
#include <vector>

#include "game/data/tables/character_tables.h"
#include "game/data/tables/growth_tables.h"

namespace Orvane {
class MasterTables;
struct UserCharacter;
}

// What a character is worth, on the player's screen and for the services.
namespace Orvane::Rules {

// What the tables say of it. The game keeps it with the character's model.
struct CharacterWorth {
    int ATKLR = 0;
    int DEF = 0;
    int HP = 0;
    std::vector<Models::GrowthData> Growth;  // from level 1 on, as the skills' combat power
    std::vector<int> ActionCP;
    std::array<std::vector<int>, 3> PassiveCP;
};
CharacterWorth WorthOf(const Models::CharacterCatalogue::CharacterMasterData& row, const MasterTables& tables);

// Its own values and those of its level; a level beyond the table counts as the nearest.
int BaseHP(const UserCharacter& owned, const CharacterWorth& master);
int BaseATK(const UserCharacter& owned, const CharacterWorth& master);
int BaseDEF(const UserCharacter& owned, const CharacterWorth& master);

int CombatPower(const UserCharacter& owned, const CharacterWorth& master);

// Experience that is missing to the level; none when the table lacks it.
int NeededExperience(const UserCharacter& owned, const CharacterWorth& master, int level);

}
