/*
 * Builds the shops with their items and works out what type each shop is by looking at what its
 * items contain and cost. Shops come first and their types second, since the type depends on
 * finished items. The remaining functions answer questions about single items and find shops and
 * items by id.
 */
#include "game/data/models/shop.h"

#include <algorithm>

#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/models/shop_item_maker.h"

namespace Orvane::Models {

namespace {

// The first match wins, so a shop that sells both orbs and passes counts as PaidOrb. The contents
// are checked before the fixed ids, and a shop that matches nothing gets SeasonPass.
ShopType TypeOfShop(const ShopDetail& shop)
{
    if (ShopCategoryID::IsCertainShopCategory(ItemType::PaidOrb, shop)) return ShopType::PaidOrb;
    if (ShopCategoryID::IsCertainShopCategory(ItemType::Pass, shop)) return ShopType::SeasonPass;
    if (ShopCategoryID::IsCertainShopCategory(ItemType::LimitPoint, shop)) return ShopType::Gacha;
    if (shop.ID == "SHP11") return ShopType::CharaBurstItem;
    if (shop.ID == "SHP12") return ShopType::GenericBurstItem;
    return ShopType::SeasonPass;
}

}

std::shared_ptr<const Shop> Shop::GetModel(const MasterTables& tables, const ItemCatalogue& items)
{
    const ShopItemMaker maker(tables, items);
    const auto model = std::make_shared<Shop>();
    model->MasterName = "SHPCatalogue";
    model->Shops = ShareEach<ShopDetail>(
        "SHPCatalogue", tables.Get<ShopMasterCatalogue>().Shops, [&](const auto& row, ShopDetail& shop) {
            shop.Name = row.Name;
            shop.ShopItems = MakeEach("SPTCatalogue", maker.Rows().GetMastersByShopID(row.ID),
                                      [&](const auto& item) { return maker.Make(item); });
            shop.Priority = row.Priority;
            shop.ParentCategory = row.ParentCategory;
        });
    // Needs the finished ShopItems, so it can't move into the loop that fills the shops.
    for (const auto& shop : model->Shops) model->ShopCategoryID.push_back({shop->ID, TypeOfShop(*shop)});
    return model;
}

bool ShopCategoryID::IsCertainShopCategory(ItemType type, const ShopDetail& shop)
{
    const auto isOrb = [](const auto& one) {
        return one.ItemType == ItemType::FreeOrb || one.ItemType == ItemType::PaidOrb;
    };
    const auto isMoney = [](const auto& one) { return one.ItemType == ItemType::Money; };
    const auto isPass = [](const auto& one) {
        return IsPass(one.ItemType) || one.ItemType == ItemType::PassEventBoost;
    };
    const auto isLimitPoint = [](const auto& one) { return one.ItemType == ItemType::LimitPoint; };

    // One matching item is enough to mark the whole shop, but within that item all entries must
    // match. A shop without items matches no type.
    return std::ranges::any_of(shop.ShopItems, [&](const auto& item) {
        const auto& costs = item->ShopItemCost.Parameters;
        const auto& contents = item->ShopItemGroup.Parameters;
        switch (type) {
            case ItemType::PaidOrb:
                // Free and paid orbs may be mixed: an item with both, priced in money, counts, but
                // one that also contains a ticket doesn't.
                return std::ranges::all_of(contents, isOrb) && std::ranges::all_of(costs, isMoney);
            case ItemType::Pass:
                // The price plays no part here, and a PassEventBoost counts as a pass.
                return std::ranges::all_of(contents, isPass);
            case ItemType::LimitPoint:
                return std::ranges::all_of(costs, isLimitPoint);
            default:
                return false;
        }
    });
}

bool ShopItemDetail::IsBundlePack(const ShopItemCost& cost, ItemType type)
{
    // Only the first cost is looked at, and the check for an empty list must come before front().
    const bool isSold = !cost.Parameters.empty() && cost.Parameters.front().ItemType == ItemType::Money;
    return isSold && type != ItemType::PaidOrb && !IsPass(type);
}

bool ShopItem::ExistsLimitPointInCost(std::string_view gachaID) const
{
    // True if at least one of the costs is paid in the limit points of this gacha; other costs may
    // stand beside it.
    return std::ranges::any_of(ShopItemCost.Parameters, [&](const auto& cost) { return cost.LimitPointID == gachaID; });
}

// The result refers to an object that the shop owns, so it must not be kept longer than the shop.
const ShopDetail& GetShopDetail(const Shop& shop, std::string_view shopID)
{
    return *Need(shop.Shops.Find(shopID), shopID);
}

const ShopItem& GetShopItem(const ShopDetail& shopDetail, std::string_view itemID)
{
    return *Need(shopDetail.ShopItems.Find(itemID), itemID);
}

}
