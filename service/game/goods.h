#pragma once

#include <span>

#include "game/data/tables/shop_tables.h"
#include "service/game/call.h"

// What the items of the shop cost, and what a player gets with them.
namespace service {

using ShopItem = Models::ShopItemCatalogue::MasterData;
using Cost = Models::ShopItemCostCatalogue::Cost;

// Refused if a table has a gap there, for that is no gift.
std::span<const Cost> CostsOf(const Call& call, const ShopItem& item);
std::span<const Models::ItemColumns> ContentsOf(const Call& call, const ShopItem& item);

const Cost* PriceOf(const Call& call, const ShopItem& item);  // in money; none for what costs anything else

void GiveGoods(Call& call, const ShopItem& item, int count);  // and counts it towards the item's limit

}
