/*
 * Builds the shop item models out of four master tables and the item catalogue. A row of the item
 * table names its price and its contents by id; Make fetches both and copies the remaining columns
 * over. The price has to be finished first, because the contents are read with it in hand: it
 * decides whether an entry for a bundle is added.
 */
#include "game/data/models/shop_item_maker.h"

#include "game/data/master_tables.h"
#include "game/data/models/building.h"

namespace Orvane::Models {

// Keeps references and copies nothing, so the tables and the item catalogue must outlive the
// maker.
ShopItemMaker::ShopItemMaker(const MasterTables& tables, const ItemCatalogue& items)
    : _shopItems(tables.Get<ShopItemCatalogue>()),
      _costs(tables.Get<ShopItemCostCatalogue>()),
      _contents(tables.Get<ShopItemDetailCatalogue>()),
      _characters(tables.Get<CharacterCatalogue>()),
      _items(items)
{
}

ShopItemPtr ShopItemMaker::Make(const std::string& id) const { return Make(Need(_shopItems.GetMaster(id), id)); }

ShopItemPtr ShopItemMaker::Make(const ShopItemCatalogue::MasterData& row) const
{
    const auto item = std::make_shared<ShopItem>();
    item->ID = row.ID;
    item->ShopID = row.ShopID;
    item->Name = row.Name;
    item->Platform = row.Platform;
    item->Priority = row.Priority;
    item->ShopItemCost = CostOf(row.CostID);
    // Takes the price set one line above; with the two lines swapped, ContentsOf would see an
    // empty price.
    item->ShopItemGroup = ContentsOf(row.ItemGroupID, item->ShopItemCost);
    item->LimitCount = row.LimitCount;
    item->OpenUserLV = row.OpenUserLV;
    item->StartDate = DateTime::Parse(row.StartDate);
    item->EndDate = DateTime::Parse(row.EndDate);
    item->ResetBuyCountType = row.ResetBuyCountType;
    item->IconAssetName = Picture(row.IconAssetPath);
    item->SeasonPassBannerAssetName = Picture(row.SeasonPassBannerAsset);
    item->RecommendBannerAssetName = Picture(row.RecommendBannerAsset);
    item->RecommendSmallBannerAssetName = Picture(row.RecommendSmallBannerAsset);
    item->RecommendPriority = row.RecommendPriority;
    item->IsKeepDisplay = row.IsKeepDisplay;
    item->IsRecommend = row.IsRecommend;
    item->IsShowEndDate = row.IsShowEndDate;
    return item;
}

ShopItemCost ShopItemMaker::CostOf(const std::string& id) const
{
    const auto& row = Need(_costs.GetMaster(id), id);
    ShopItemCost all;
    // Index serves as a count here, not as a position: with 2, the columns 0 and 1 are read.
    for (int i = 0; i < WithinColumns(row.Index, row.Costs.size()); ++i) {
        const auto& [type, itemID, count] = row.Costs[static_cast<std::size_t>(i)];
        ShopItemCost::ItemCost cost{.ItemType = type, .Count = count};
        switch (type) {
            case ItemType::FreeOrb:
            // Orbs and coins are told by type and count alone, so the id column is dropped.
            case ItemType::PaidOrb:
            case ItemType::G:
                break;
            case ItemType::Money:
                // The id of a product, not of an item, so it isn't looked up. ContentsOf takes it
                // from here for a bundle.
                cost.ID = itemID;
                break;
            case ItemType::MaterialItem:
            case ItemType::TreHun:
            case ItemType::ScoutTicket:
                cost.ID = itemID;
                cost.Item = Need(_items.GetItem(itemID), itemID);
                break;
            case ItemType::LimitPoint:
                cost.LimitPointID = itemID;
                break;
            default:
                // The fault is logged and no more: the cost is still added below with its type and
                // count, but without an id or item.
                LogFault("SPCCatalogue", id, Name(type) + " の パース設定がされていません");
        }
        all.Parameters.push_back(std::move(cost));
    }
    return all;
}

ShopItemDetail ShopItemMaker::ContentsOf(const std::string& id, const ShopItemCost& cost) const
{
    const auto& row = Need(_contents.GetMaster(id), id);
    ShopItemDetail all;
    for (int i = 0; i < WithinColumns(row.Index, row.Contents.size()); ++i) {
        const auto& [type, itemID, count] = row.Contents[static_cast<std::size_t>(i)];
        ShopItemDetail::ItemDetail content{.ItemType = type, .Count = count};
        // The type decides what the id column means: a character, an item or a product. For other
        // types the id is dropped, and type and count are all that remain.
        if (type == ItemType::Character) {
            const auto& character = Need(_characters.GetCharacter(itemID), itemID);
            content.Character = {character.ID, character.Name};
        } else if (type == ItemType::MaterialItem || type == ItemType::GachaTicket || type == ItemType::ScoutTicket) {
            content.Item = Need(_items.GetItem(itemID), itemID);
        } else if (type == ItemType::PaidOrb || type == ItemType::TokenRecoverItem || IsPass(type)) {
            content.ProductID = itemID;
        }
        // A bundle gives two entries for one column. If the price is Money with the ID "p1" and
        // the content has the count 0, a Bundle entry with the ProductID "p1" comes first and the
        // content itself follows. front() relies on IsBundlePack refusing an empty price.
        if (count == 0 && ShopItemDetail::IsBundlePack(cost, type)) {
            // Has to be a copy, since the content is still added in its own right below.
            auto bundle = content;
            bundle.ItemType = ItemType::Bundle;
            bundle.ProductID = cost.Parameters.front().ID;
            all.Parameters.push_back(std::move(bundle));
        }
        all.Parameters.push_back(std::move(content));
    }
    return all;
}

}
