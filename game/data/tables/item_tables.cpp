/*
 * Describes the item rows and the item columns that other tables repeat.
 */
#include "game/data/tables/item_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

// Listed apart from the item table because other tables share these columns.
FIELDS(ItemColumns, ItemType, ItemID, ItemCount)

FIELDS(ItemMasterCatalogue, BASE(Host::RecordObject), Items)
static const Table<&ItemMasterCatalogue::Items> items("ITMCatalogue");
FIELDS(ItemMasterCatalogue::MasterData, ID, Name, Description, ItemType, Value, Asset)

}
