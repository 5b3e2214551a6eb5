#pragma once

#include "framework/records/record_object.h"
#include "game/data/item.h"
#include "game/data/tables/rows.h"

namespace Orvane::Models {

// What tables say of things that one gets. They repeat these columns with a letter, a number or a name behind.
struct ItemColumns {
    Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
    std::string ItemID;
    int ItemCount = 0;
};

// ITM: everything that is counted by an id.
struct ItemMasterCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        std::string Description;
        Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
        int Value = 0;      // means what the type makes of it
        std::string Asset;  // the picture, without its extension
    };
    Rows<MasterData, &MasterData::ID> Items;

    const MasterData* GetItemByID(std::string_view id) const { return Items.Find(id); }
};

}
