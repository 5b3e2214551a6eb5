#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/data/models/item_catalogue.h"
#include "game/data/user/user_items.h"

// Which items give so much experience that a level is reached, and little more.
namespace Orvane::CharacterStrengthCalculator {

using ConsumeCounts = std::map<std::string, int>;  // by the item's id
using MaterialMasters = std::vector<Models::MaterialItemPtr>;

// Of one kind alone, as far as the player has it.
int CalcAutoConsumeItemCount(const Models::MaterialItemPtr& master, const UserMaterial* owned, int needExp);

// The smallest first.
ConsumeCounts CalcAutoConsumeItemsOrderByValue(const MaterialMasters& masters,
                                               const std::vector<UserMaterial>& userMaterials, int needExp);

// The largest first, but smaller ones in place of one that would give too much.
ConsumeCounts CalcAutoConsumeItems(const MaterialMasters& masters, const std::vector<UserMaterial>& userMaterials,
                                   int needExp);

}
