/*
 * Gathers the items on sale at this moment from the master data and returns a load for each hero
 * icon and each non-empty picture name among them. Without the catalogue the result is empty.
 */
#include "game/shop/shop_scene_loader.h"

#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/ui/icon_loaders.h"

namespace Orvane::ShopSceneLoader {

std::vector<Stream<Unit>> GetPreLoaders()
{
    std::vector<Models::ShopItemPtr> onSale;
    if (const auto master = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue")) {
        const auto now = OrvaneDateTime::Now();
        for (const auto& shop : master->Shops) {
            for (const auto& item : shop->ShopItems) {
                // Both ends count: at exactly its EndDate an item is still included.
                if (item->StartDate <= now && now <= item->EndDate) onSale.push_back(item);
            }
        }
    }
    std::vector<Stream<Unit>> loads;
    for (const auto& item : onSale) {
        for (const auto& content : item->ShopItemGroup.Parameters) {
            if (content.ItemType != ItemType::Character) continue;
            const CharacterIconSettings icon(content.Character.ID, CharacterAssetType::SquareIcon);
            loads.push_back(CharacterAssetLoader::LoadSprite(icon).ToUnit());
        }
    }
    // The outer loop goes by kind of picture: for two items with all four names, both pass banners
    // come first and both icons last, eight loads in all.
    for (const auto name : {&Models::ShopItem::SeasonPassBannerAssetName, &Models::ShopItem::RecommendBannerAssetName,
                            &Models::ShopItem::RecommendSmallBannerAssetName, &Models::ShopItem::IconAssetName}) {
        for (const auto& item : onSale) {
            if (!((*item).*name).empty()) loads.push_back(ImageAsset::Load((*item).*name).ToUnit());
        }
    }
    return loads;
}

}
