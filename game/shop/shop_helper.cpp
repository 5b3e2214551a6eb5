/*
 * Answers what the shop offers right now. GetCatalogues sorts the shops of the master into groups,
 * and leaves out those for which ShopCategoryAvailable finds nothing on offer; that rests on
 * GetProductList, and this in turn on IsShopItemAvailable, where limits, dates and level are
 * checked. Nothing is kept between calls: each reads the master, the clock and the player's data
 * again. Where the master isn't loaded, the functions give an empty or default answer.
 */
#include "game/shop/shop_helper.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/rules/shop.h"
#include "game/shop/shop_badges.h"
#include "game/state/gv.h"
#include "game/state/scene_parameter.h"

namespace Orvane::ShopHelper {

namespace {

using Models::ShopMainCategoryType;

// Shared by IsPass and PassOf, so that both mean the same contents.
const auto passIn = [](const auto& content) { return Rules::IsPassContent(content.ItemType); };

}

Catalogues GetCatalogues()
{
    Catalogues all;
    const auto master = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue");
    if (!master) return all;
    const auto now = OrvaneDateTime::Now();
    for (const auto& shop : master->Shops) {
        if (!ShopCategoryAvailable(*shop)) continue;
        for (const auto& item : shop->ShopItems) {
            // Taken before the shop is put in a group, so a recommended item counts even if its
            // shop belongs to none of the four. A shop that isn't available adds nothing.
            if (item->IsRecommend && IsShopItemAvailable(item, now)) all.Recommend.push_back(item);
        }
        auto* group = shop->ParentCategory == ShopMainCategoryType::Orb        ? &all.Orbs
                      : shop->ParentCategory == ShopMainCategoryType::Pass     ? &all.Passes
                      : shop->ParentCategory == ShopMainCategoryType::Pack     ? &all.Packs
                      : shop->ParentCategory == ShopMainCategoryType::Exchange ? &all.Exchanges
                                                                               : nullptr;
        if (group) group->push_back(shop);
    }
    for (auto* group : {&all.Orbs, &all.Passes, &all.Packs, &all.Exchanges}) {
        // Highest priority first. The sort is stable, so priorities 5, 9, 5 become 9, 5, 5 with
        // the two fives still in the order of the master.
        std::ranges::stable_sort(*group, std::greater(), [](const auto& shop) { return shop->Priority; });
    }
    return all;
}

// Looks for the shop among packs and exchanges only, and takes it only if it has something on
// offer. An ID from the orb or pass shops therefore ends at the spare category, where everything
// but Exchange and None means packs. The result is null if there is nothing to fall back on.
ShopDetailPtr Catalogues::GetDetail(const std::string& targetShopId, ShopMainCategoryType spareParentCategory) const
{
    for (const auto* group : {&Packs, &Exchanges}) {
        for (const auto& shop : *group) {
            if (shop->ID == targetShopId && !GetProductList(*shop).empty()) return shop;
        }
    }
    if (spareParentCategory == ShopMainCategoryType::None) return GetFirst();
    const auto& spare = spareParentCategory == ShopMainCategoryType::Exchange ? Exchanges : Packs;
    return spare.empty() ? nullptr : spare.front();
}

// Goes by the items in the master, not by what is on offer to the player at the moment, and
// prefers packs to exchanges.
ShopDetailPtr Catalogues::GetFirst() const
{
    for (const auto* group : {&Packs, &Exchanges}) {
        for (const auto& shop : *group) {
            if (!shop->ShopItems.empty()) return shop;
        }
    }
    return nullptr;
}

// Without a master the scene doesn't change, yet the stream still completes normally. A type that
// has no entry opens the shop without naming one.
Stream<Unit> Open(Models::ShopType type)
{
    const auto shop = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue");
    if (!shop) return ReturnUnit();
    const auto found = std::ranges::find(shop->ShopCategoryID, type, &Models::ShopCategoryID::ShopType);
    const auto id = found == shop->ShopCategoryID.end() ? "" : found->ShopID;
    return SceneParameter::ChangeTargetScene(SceneType::Shop, id);
}

// An unknown shop counts as SeasonPass, so IsBurstShop says no to it.
Models::ShopType TypeOf(const std::string& shopID)
{
    const auto master = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue");
    if (!master) return Models::ShopType::SeasonPass;
    const auto found = std::ranges::find(master->ShopCategoryID, shopID, &Models::ShopCategoryID::ShopID);
    return found == master->ShopCategoryID.end() ? Models::ShopType::SeasonPass : found->ShopType;
}

bool IsBurstShop(const std::string& shopID)
{
    const auto type = TypeOf(shopID);
    return type == Models::ShopType::CharaBurstItem || type == Models::ShopType::GenericBurstItem;
}

// Those with bells are always there: what they offer depends on the player's bag.
bool ShopCategoryAvailable(const Models::ShopDetail& shop)
{
    return IsBurstShop(shop.ID) || !GetProductList(shop).empty();
}

// Gives the item together with how many can still be bought, or nothing if it mustn't be shown.
std::optional<ProductData> IsShopItemAvailable(const Models::ShopItemPtr& shopItem, DateTime nowTime)
{
    const auto& user = gv::Instance().CurrentUser;
    const int left = Rules::LeftToBuy(shopItem->LimitCount, Rules::BoughtCount(user, shopItem->ID));
    // Something sold out stays visible if it is marked so or if its count is reset some day. It is
    // then returned with 0 left, so being in the list doesn't mean that it can be bought.
    const bool staysWhenSoldOut = shopItem->IsKeepDisplay || shopItem->ResetBuyCountType != Models::ResetType::NoReset;
    if (left == 0 && !staysWhenSoldOut) return std::nullopt;
    // Both ends belong to the sale: an item is still there at the very moment of its EndDate.
    if (nowTime < shopItem->StartDate || shopItem->EndDate < nowTime) return std::nullopt;
    if (user.Status.LV < shopItem->OpenUserLV) return std::nullopt;
    return ProductData{shopItem, left};
}

std::vector<ProductData> GetProductList(const Models::ShopDetail& detail)
{
    // Read once, so that all items of the list are judged by the same moment.
    const auto now = OrvaneDateTime::Now();
    std::vector<ProductData> products;
    for (const auto& item : detail.ShopItems) {
        if (const auto product = IsShopItemAvailable(item, now)) products.push_back(*product);
    }
    return products;
}

bool IsSoldForMoney(const Models::ShopItem& shopItem)
{
    return std::ranges::count(shopItem.ShopItemCost.Parameters, ItemType::Money,
                              &Models::ShopItemCost::ItemCost::ItemType) > 0;
}

bool IsPass(const Models::ShopItem& shopItem) { return std::ranges::any_of(shopItem.ShopItemGroup.Parameters, passIn); }

// Whatever is paid for with neither money nor orbs. An item without any cost counts as NoneItem,
// and so as an exchange too.
bool IsExchange(const Models::ShopItem& shopItem)
{
    const auto& costs = shopItem.ShopItemCost.Parameters;
    const auto type = costs.empty() ? ItemType::NoneItem : costs.front().ItemType;
    return type != ItemType::Money && type != ItemType::FreeOrb && type != ItemType::PaidOrb;
}

// The first pass among the contents decides. Null means either that the item holds no pass or that
// no such season is running, so callers must check it even after IsPass.
std::shared_ptr<const SeasonPassData> PassOf(const Models::ShopItem& shopItem)
{
    const auto content = std::ranges::find_if(shopItem.ShopItemGroup.Parameters, passIn);
    if (content == shopItem.ShopItemGroup.Parameters.end()) return nullptr;
    return gv::Instance().GetSeasonPassByType(Rules::PassTypeOf(content->ItemType));
}

// The price of the first item in the master that contains this pass and is sold for money, whether
// or not it is on offer now. The text is empty if there is none.
std::string PriceOf(ItemType pass)
{
    const auto master = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue");
    if (!master) return "";
    for (const auto& shop : master->Shops) {
        for (const auto& item : shop->ShopItems) {
            const bool isIt = std::ranges::count(item->ShopItemGroup.Parameters, pass,
                                                 &Models::ShopItemDetail::ItemDetail::ItemType) > 0;
            if (isIt && IsSoldForMoney(*item)) return MoneyText(item->ShopItemCost.Parameters.front().Count);
        }
    }
    return "";
}

// 1200 becomes "¥1,200".
std::string MoneyText(int yen) { return "¥" + FormatNumber(yen, "N0"); }

// Builds all catalogues anew for each call, so it is more than a look at a flag.
bool ShouldShowBadgeForHome() { return ShopBadges::ExistsBadgeToDisplay(GetCatalogues()); }

}
