/*
 * Binds the shop tabs, their items, prices, contents and the store products to their catalogue
 * names. An item's CostID leads to its price row and its ItemGroupID to its contents.
 */
#include "game/data/tables/shop_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(ShopMasterCatalogue, BASE(Host::RecordObject), Shops)
static const Table<&ShopMasterCatalogue::Shops> shops("SHPCatalogue");
FIELDS(ShopMasterCatalogue::MasterData, ID, Name, Priority, ParentCategory)

FIELDS(ShopItemCatalogue, BASE(Host::RecordObject), ShopItems)
static const Table<&ShopItemCatalogue::ShopItems> shopItems("SPTCatalogue");
FIELDS(ShopItemCatalogue::MasterData, ID, Name, Priority, CostID, ItemGroupID, LimitCount, ResetBuyCountType,
       OpenUserLV, StartDate, EndDate, IconAssetPath, ShopID, Platform, IsKeepDisplay, IsRecommend, IsShowEndDate,
       RecommendPriority, SeasonPassBannerAsset, RecommendBannerAsset, RecommendSmallBannerAsset)

FIELDS(ShopItemCostCatalogue, BASE(Host::RecordObject), ShopItemCosts)
static const Table<&ShopItemCostCatalogue::ShopItemCosts> shopItemCosts("SPCCatalogue");
// Costs has a fixed three sets of columns, and Index tells how many of them count.
FIELDS(ShopItemCostCatalogue::MasterData, ID, Index, Costs)
FIELDS(ShopItemCostCatalogue::Cost, CostItemType, CostItemID, CostItemCount)

FIELDS(ShopItemDetailCatalogue, BASE(Host::RecordObject), ShopItemDetails)
static const Table<&ShopItemDetailCatalogue::ShopItemDetails> shopItemDetails("SPDCatalogue");
// The column letters run on past Z: A to Z are the first 26 sets, AA is the 27th and AS the 45th
// and last.
FIELDS(ShopItemDetailCatalogue::MasterData, ID, Index, Contents)

FIELDS(PurchaseProductCatalogue, BASE(Host::RecordObject), PurchaseProducts)
static const Table<&PurchaseProductCatalogue::PurchaseProducts> purchaseProducts("PDTCatalogue");
FIELDS(PurchaseProductCatalogue::MasterData, ID, ProductID, ProductType, ProductName, Tier, Price)

}
