#pragma once

#include <string_view>

#include "game/data/tables/quest_tables.h"

namespace Orvane::Rules {

// What a player earns in a quest whose party is stronger than those of the others together by so much; none below the
// first step.
const Models::MultiBonusData* TeamBonus(const Models::MultiBonusCatalogue& steps, std::string_view questID, int gap);

}
