/*
 * Decides which shops carry a badge. For most shops it compares the items on sale with a list of
 * values kept in the preferences under a key for each shop; MarkRead writes that list and
 * GetBadgeActive reads it. Shops that take points ignore the list and look at what the player can
 * afford. Recommended items have a list of their own, so seeing one in its shop doesn't mark it
 * there.
 */
#include "game/shop/shop_badges.h"

#include <algorithm>

#include "engine/app/preferences.h"
#include "engine/core/text.h"
#include "game/rules/pass_tiers.h"
#include "game/rules/shop.h"
#include "game/shop/exchange_cost.h"

namespace Orvane::ShopBadges {

namespace {

using Items = std::vector<Models::ShopItemPtr>;

constexpr const char* recommendedKey = "SHOP_ALREADY_READ_RECOMMEND_ITEM_LIST_KEY";

std::string KeyOf(const Models::ShopDetail& shop) { return Format("SHOP_ALREADY_READ_{0}_LIST__KEY", shop.ID); }

// The dates are part of the value, so an item sold again with other dates no longer matches what
// was stored. A pass takes its season's start instead, or a fixed text while no season runs. Any
// change to this format makes everything unread again.
std::string GetAlreadyReadSaveValueForShopItem(const Models::ShopItem& item)
{
    if (!ShopHelper::IsPass(item)) return Format("{0}_{1}_{2}", item.ID, item.StartDate, item.EndDate);
    const auto season = ShopHelper::PassOf(item);
    const auto start = season ? season->SeasonPassMaster->StartDate.ToString() : "--:--:--";
    return Format("{0}_{1}_{1}", item.ID, start);
}

// An empty shop has nothing unread. The values are split at commas, so none of them may contain
// one.
bool IsAnyUnread(const Items& items, const std::string& key)
{
    const auto read = Split(PlainPreferences().GetString(key), ",");
    return std::ranges::any_of(items, [&](const auto& item) {
        return std::ranges::count(read, GetAlreadyReadSaveValueForShopItem(*item)) == 0;
    });
}

// Replaces the whole list instead of adding to it, so items that are no longer in the shop drop
// out and it can't grow without end.
void Remember(const Items& items, const std::string& key)
{
    std::string all;
    for (const auto& item : items) all += (all.empty() ? "" : ",") + GetAlreadyReadSaveValueForShopItem(*item);
    PlainPreferences().Set(key, Json(all));
}

// The first cost of the first item speaks for the whole shop. A shop without items doesn't count
// as one for points.
bool IsForPoints(const Models::ShopDetail& shop)
{
    if (shop.ParentCategory != Models::ShopMainCategoryType::Exchange || shop.ShopItems.empty()) return false;
    const auto& costs = shop.ShopItems.front()->ShopItemCost.Parameters;
    return !costs.empty() && costs.front().ItemType == ItemType::LimitPoint;
}

}

bool GetBadgeActive(const Models::ShopDetail& shop)
{
    if (ShopHelper::IsBurstShop(shop.ID)) return false;
    if (!IsForPoints(shop)) return IsAnyUnread(shop.ShopItems, KeyOf(shop));
    const auto products = ShopHelper::GetProductList(shop);
    // One product that can be exchanged at least once is enough. Looking at the shop doesn't clear
    // this badge; it goes when the points no longer suffice or nothing is left to exchange.
    return std::ranges::any_of(
        products, [](const ProductData& product) { return ExchangeCost::MaxExchangeCount(*product.Info) > 0; });
}

bool GetBadgeActive(const std::vector<ShopDetailPtr>& shops)
{
    return std::ranges::any_of(shops, [](const auto& shop) { return GetBadgeActive(*shop); });
}

bool ExistsBadgeToDisplay(const ShopHelper::Catalogues& catalogues)
{
    return GetBadgeActive(catalogues.Orbs) || GetBadgeActive(catalogues.Passes) || GetBadgeActive(catalogues.Packs) ||
           GetBadgeActive(catalogues.Exchanges) || IsAnyUnread(catalogues.Recommend, recommendedKey);
}

void MarkRead(const Models::ShopDetail& shop)
{
    // Leaves out the same shops for which GetBadgeActive never reads a list.
    if (!ShopHelper::IsBurstShop(shop.ID) && !IsForPoints(shop)) Remember(shop.ShopItems, KeyOf(shop));
}

void MarkRestRead(const ShopHelper::Catalogues& catalogues)
{
    Remember(catalogues.Recommend, recommendedKey);
    // Packs and exchanges are left out, and keep their badges until MarkRead is called for each
    // shop.
    for (const auto* group : {&catalogues.Orbs, &catalogues.Passes}) {
        for (const auto& shop : *group) MarkRead(*shop);
    }
}

}
