#pragma once

#include <string>
#include <vector>

#include "engine/core/random.h"
#include "game/data/rarity.h"
#include "game/data/tables/gacha_tables.h"

namespace Orvane {
class MasterTables;
}

// Who can come out of a gacha, and how easily. What is drawn and what the player reads of it both come from here.
namespace Orvane::Rules {

struct GachaChances {
    struct Character {
        std::string ID;
        Orvane::Rarity Rarity;
    };
    std::vector<Character> Characters;
    std::vector<int> Weights;  // of each of them, for draw.h
};

// Only those of the lowest rarity and above.
GachaChances ChancesOf(const Models::GachaCatalogue::MasterData& gacha, Rarity lowest, const MasterTables& tables);

// An index; -1 if nobody can come. Of a rarity those come first whom the player has met least, before or in this draw;
// nobody comes a third time.
int DrawVaried(engine::RandomSource& random, const GachaChances& chances, const std::vector<std::string>& drawn,
               const std::vector<std::string>& known);

}
