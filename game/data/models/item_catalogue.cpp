/*
 * Builds the catalogue of all items from the item table and offers a shortcut that finds an item
 * in the catalogue currently loaded.
 */
#include "game/data/models/item_catalogue.h"

#include "game/data/master_loader.h"
#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/tables/item_tables.h"

namespace Orvane::Models {

std::shared_ptr<const ItemCatalogue> ItemCatalogue::GetModel(const MasterTables& tables)
{
    const auto model = std::make_shared<ItemCatalogue>();
    model->MasterName = "ITMCatalogue";
    model->ItemData = ShareEach<MaterialItemData>("ITMCatalogue", tables.Get<ItemMasterCatalogue>().Items,
                                                  [](const auto& row, MaterialItemData& item) {
                                                      item.Name = row.Name;
                                                      item.Discription = row.Description;
                                                      item.Type = row.ItemType;
                                                      item.Value = row.Value;
                                                      // The table names the asset without its extension:
                                                      // "orb" becomes "orb.png".
                                                      item.AssetName = row.Asset + ".png";
                                                  });
    return model;
}

// Null means either that the catalogue isn't loaded or that it has no such id; the caller can't
// tell which. Code that already holds a catalogue, such as the login bonus builder, asks that one
// instead.
MaterialItemPtr FindItem(std::string_view ID)
{
    const auto items = MasterLoader::GetMaster<ItemCatalogue>("ITMCatalogue");
    return items ? items->GetItem(ID) : nullptr;
}

}
