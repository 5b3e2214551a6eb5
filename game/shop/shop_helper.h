#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/rx/steps.h"
#include "game/data/models/shop.h"
#include "game/shop/season_pass_data.h"

namespace Orvane {

using ShopDetailPtr = std::shared_ptr<const Models::ShopDetail>;

// One thing on the shelf, and how many of it are left for the player.
struct ProductData {
    Models::ShopItemPtr Info;
    int Count = 0;  // Rules::NoLimit, or 0 for what stays there sold out
};

// What is for sale to the player now. Shops are told apart by their identity: the same ones come each time.
namespace ShopHelper {

struct Catalogues {
    std::vector<Models::ShopItemPtr> Recommend;                 // in whichever shop they stand
    std::vector<ShopDetailPtr> Orbs, Passes, Packs, Exchanges;  // the most important first

    ShopDetailPtr GetDetail(const std::string& targetShopId, Models::ShopMainCategoryType spareParentCategory) const;
    ShopDetailPtr GetFirst() const;  // none if nothing is for sale at all
};
Catalogues GetCatalogues();

Stream<Unit> Open(Models::ShopType type);
Models::ShopType TypeOf(const std::string& shopID);
bool IsBurstShop(const std::string& shopID);  // where heroes' bells are exchanged
bool ShopCategoryAvailable(const Models::ShopDetail& shop);
std::optional<ProductData> IsShopItemAvailable(const Models::ShopItemPtr& shopItem,
                                               DateTime nowTime);  // none: it isn't
std::vector<ProductData> GetProductList(const Models::ShopDetail& detail);

bool IsSoldForMoney(const Models::ShopItem& shopItem);
bool IsPass(const Models::ShopItem& shopItem);      // or changes one
bool IsExchange(const Models::ShopItem& shopItem);  // neither money nor orbs

// The running pass that the item belongs to, or none.
std::shared_ptr<const SeasonPassData> PassOf(const Models::ShopItem& shopItem);
std::string PriceOf(ItemType pass);  // as the shop shows it; empty if it doesn't sell it
std::string MoneyText(int yen);      // "¥1,480"

bool ShouldShowBadgeForHome();

}

}
