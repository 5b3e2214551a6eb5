#pragma once

#include <string>
#include <vector>

#include "game/data/item.h"

// What is given, put together from its parts.
namespace Orvane::Rules {

AnyItem MakeItem(ItemType type, const std::string& id, int count);  // none for what can't be given
std::vector<AnyItem> Gathered(const std::vector<AnyItem>& items);   // many of a kind become one entry

}
