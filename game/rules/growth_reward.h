#pragma once

#include "game/data/rarity.h"
#include "game/data/tables/growth_board_tables.h"
#include "game/data/user/user_character.h"

namespace Orvane::Rules {

// What a panel of his growth board gives a character. Levels stop at their highest.
void Apply(const Models::GrowthBoardReward& reward, Rarity rarity, UserCharacter& character);

}
