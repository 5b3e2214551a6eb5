#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/data/master_tables.h"
#include "game/data/user/user_character.h"
#include "service/names.h"

namespace service {

// What a player can do at most in one rush, with those who run for him and with whom he was lent. Nobody else has seen
// it, so it is all that a device's word is worth.
std::int64_t MostRushDamage(const MasterTables& tables, const std::vector<OwnedCharacter>& party,
                            const std::string& lentCharacterID);

}
