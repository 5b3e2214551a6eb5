#include "game/data/tables/item_tables.h"

namespace Orvane::Models {

FIELDS(ItemMasterCatalogue, BASE(Host::RecordObject), Items)
FIELDS(ItemMasterCatalogue::MasterData, ID, Name, Description, ItemType, Value, Asset)

}
