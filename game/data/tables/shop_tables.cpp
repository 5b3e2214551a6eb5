#include "game/data/tables/shop_tables.h"

namespace Orvane::Models {

FIELDS(ShopMasterCatalogue, BASE(Host::RecordObject), Shops)
FIELDS(ShopMasterCatalogue::MasterData, ID, Name, Priority, ParentCategory)

FIELDS(ShopItemCatalogue, BASE(Host::RecordObject), ShopItems)
FIELDS(ShopItemCatalogue::MasterData, ID, Name, Priority, CostID, ItemGroupID, LimitCount, ResetBuyCountType,
       OpenUserLV, StartDate, EndDate, IconAssetPath, ShopID, Platform, IsKeepDisplay, IsRecommend, IsShowEndDate,
       RecommendPriority, SeasonPassBannerAsset, RecommendBannerAsset, RecommendSmallBannerAsset)

FIELDS(ShopItemCostCatalogue, BASE(Host::RecordObject), ShopItemCosts)
FIELDS(ShopItemCostCatalogue::MasterData, ID, Index, Costs)
FIELDS(ShopItemCostCatalogue::Cost, CostItemType, CostItemID, CostItemCount)

FIELDS(ShopItemDetailCatalogue, BASE(Host::RecordObject), ShopItemDetails)
FIELDS(ShopItemDetailCatalogue::MasterData, ID, Index, Contents)
FIELDS(ShopItemDetailCatalogue::Content, ItemType, ItemID, ItemCount)

FIELDS(PurchaseProductCatalogue, BASE(Host::RecordObject), PurchaseProducts)
FIELDS(PurchaseProductCatalogue::MasterData, ID, ProductID, ProductType, ProductName, Tier, Price)

}
