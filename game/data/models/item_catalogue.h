/*
 * Declares the item model and its catalogue, which other models use to share item objects instead
 * of copying them. ItemCatalogue::GetItem searches a given catalogue, while FindItem depends on
 * the one that is loaded.
 */
#pragma once

#include "game/data/item.h"
#include "game/data/models/master_object.h"
#include "game/data/models/model_list.h"

namespace Orvane {
class MasterTables;
}

namespace Orvane::Models {

struct MaterialItemData {
    std::string ID;
    std::string Name;
    std::string Discription;
    ItemType Type = ItemType::NoneItem;
    int Value = 0;
    // A file name with its .png extension.
    std::string AssetName;
};

using MaterialItemPtr = std::shared_ptr<const MaterialItemData>;

// ITM: all items.
struct ItemCatalogue : MasterObject {
    static std::shared_ptr<const ItemCatalogue> GetModel(const MasterTables& tables);

    ModelList<MaterialItemData> ItemData;

    MaterialItemPtr GetItem(std::string_view ID) const { return ItemData.Find(ID); }  // none for an unknown id
};

MaterialItemPtr FindItem(std::string_view ID);  // in the table that is loaded

}
