#pragma once

#include "engine/core/columns.h"
#include "framework/records/record_object.h"
#include "game/data/master_types.h"
#include "game/data/tables/item_tables.h"

namespace Orvane::Models {

// SHP: the tabs of the shop.
struct ShopMasterCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        int Priority = 0;
        ShopMainCategoryType ParentCategory = ShopMainCategoryType::None;
    };
    Rows<MasterData, &MasterData::ID> Shops;
};

// SPT: what the shops sell.
struct ShopItemCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        int Priority = 0;
        std::string CostID;       // SPC
        std::string ItemGroupID;  // SPD
        int LimitCount = 0;       // -1 for no limit
        ResetType ResetBuyCountType = ResetType::NoReset;
        int OpenUserLV = 0;
        std::string StartDate;
        std::string EndDate;
        std::string IconAssetPath;
        std::string ShopID;  // SHP
        int Platform = 0;
        bool IsKeepDisplay = false;  // stays when it is sold out
        bool IsRecommend = false;
        bool IsShowEndDate = false;
        int RecommendPriority = 0;
        std::string SeasonPassBannerAsset;
        std::string RecommendBannerAsset;
        std::string RecommendSmallBannerAsset;
    };
    Rows<MasterData, &MasterData::ID, &MasterData::ShopID> ShopItems;

    const MasterData* GetMaster(std::string_view ID) const { return ShopItems.Find(ID); }
    auto GetMastersByShopID(std::string_view shopID) const { return ShopItems.All<&MasterData::ShopID>(shopID); }
};

// SPC: prices.
struct ShopItemCostCatalogue : Host::RecordObject {
    struct Cost {
        ItemType CostItemType = ItemType::NoneItem;
        std::string CostItemID;  // of money: the product of the device's store
        int CostItemCount = 0;
    };
    struct MasterData {
        std::string ID;
        int Index = 0;                     // how many of the costs count
        Columns<Cost, 3, ByLetter> Costs;  // CostItemTypeA to CostItemCountC
    };
    Rows<MasterData, &MasterData::ID> ShopItemCosts;

    const MasterData* GetMaster(std::string_view ID) const { return ShopItemCosts.Find(ID); }
};

// SPD: what one gets.
struct ShopItemDetailCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        int Index = 0;                                // how many of the contents count
        Columns<ItemColumns, 45, ByLetter> Contents;  // ItemTypeA to ItemCountAS
    };
    Rows<MasterData, &MasterData::ID> ShopItemDetails;

    const MasterData* GetMaster(std::string_view ID) const { return ShopItemDetails.Find(ID); }
};

// PDT: the products of the device's store. A row stays when nothing is sold as it any more: somebody may have paid for
// it and not come back yet.
struct PurchaseProductCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string ProductID;
        std::string ProductType;  // "Consumable", "NonConsumable" or "Subscription"
        std::string ProductName;
        std::string Tier;
        int Price = 0;
    };
    Rows<MasterData, &MasterData::ID, &MasterData::ProductID> PurchaseProducts;
};

}
