#pragma once

#include "game/data/models/shop.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/shop_tables.h"

namespace Orvane::Models {

// Makes shop items with their prices and contents.
class ShopItemMaker {
public:
    ShopItemMaker(const MasterTables& tables, const ItemCatalogue& items);

    // What names a missing price, content, item or character throws a KeyNotFoundException.
    ShopItemPtr Make(const ShopItemCatalogue::MasterData& row) const;
    ShopItemPtr Make(const std::string& id) const;

    const ShopItemCatalogue& Rows() const { return _shopItems; }

private:
    ShopItemCost CostOf(const std::string& id) const;
    ShopItemDetail ContentsOf(const std::string& id, const ShopItemCost& cost) const;

    const ShopItemCatalogue& _shopItems;
    const ShopItemCostCatalogue& _costs;
    const ShopItemDetailCatalogue& _contents;
    const CharacterCatalogue& _characters;
    const ItemCatalogue& _items;
};

}
