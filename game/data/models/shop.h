#pragma once

#include "engine/core/date_time.h"
#include "game/data/master_types.h"
#include "game/data/models/item_catalogue.h"

namespace Orvane::Models {

struct ShopItemCost {
    struct ItemCost {
        std::string ID;        // of the item, or of the product in the device's store; empty for orbs and coins
        MaterialItemPtr Item;  // none where no item is spent
        Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
        std::string LimitPointID;  // the gacha whose points are spent
        int Count = 0;
    };
    std::vector<ItemCost> Parameters;
};

struct CharacterData {
    std::string ID;
    std::string Name;
};

struct ShopItemDetail {
    struct ItemDetail {
        MaterialItemPtr Item;     // none where one gets no item
        CharacterData Character;  // empty where one gets no character
        Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
        int Count = 0;
        std::string ProductID;  // in the device's store
    };
    std::vector<ItemDetail> Parameters;

    // Sold for money, and neither orbs nor a pass: the store knows it as one product.
    static bool IsBundlePack(const ShopItemCost& cost, ItemType type);
};

struct ShopItem {
    std::string ID;
    std::string ShopID;
    std::string Name;
    int Platform = 0;
    int Priority = 0;
    Models::ShopItemCost ShopItemCost;
    ShopItemDetail ShopItemGroup;
    int LimitCount = 0;  // -1 for no limit
    int OpenUserLV = 0;
    DateTime StartDate;
    DateTime EndDate;
    ResetType ResetBuyCountType = ResetType::NoReset;
    std::string IconAssetName;  // pictures may be missing
    std::string SeasonPassBannerAssetName;
    std::string RecommendBannerAssetName;
    std::string RecommendSmallBannerAssetName;
    int RecommendPriority = 0;
    bool IsKeepDisplay = false;
    bool IsRecommend = false;
    bool IsShowEndDate = false;

    bool ExistsLimitPointInCost(std::string_view gachaID) const;
};

using ShopItemPtr = std::shared_ptr<const ShopItem>;

// One tab of the shop.
struct ShopDetail {
    std::string ID;
    std::string Name;
    ModelList<ShopItem> ShopItems;
    int Priority = 0;
    ShopMainCategoryType ParentCategory = ShopMainCategoryType::None;
};

struct ShopCategoryID {
    std::string ShopID;
    Models::ShopType ShopType = Models::ShopType::SeasonPass;

    // At least one item is nothing but this.
    static bool IsCertainShopCategory(ItemType type, const ShopDetail& shop);
};

// SHP: the whole shop.
struct Shop : MasterObject {
    static std::shared_ptr<const Shop> GetModel(const MasterTables& tables, const ItemCatalogue& items);

    ModelList<ShopDetail> Shops;
    std::vector<Models::ShopCategoryID> ShopCategoryID;  // of each of them
};

// Throw a KeyNotFoundException where there is none.
const ShopDetail& GetShopDetail(const Shop& shop, std::string_view shopID);
const ShopItem& GetShopItem(const ShopDetail& shopDetail, std::string_view itemID);

}
