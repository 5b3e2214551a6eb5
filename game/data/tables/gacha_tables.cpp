/*
 * Describes the rows of the gachas and of their draw tables. A gacha names one draw table for each
 * rarity, and the rows there name the characters.
 */
#include "game/data/tables/gacha_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(GachaCatalogue, BASE(Host::RecordObject), Gachas)
static const Table<&GachaCatalogue::Gachas> gachas("GAHCatalogue");
FIELDS(GachaCatalogue::MasterData, ID, Name, Description, Type, PaidOrbPerDraw, IsLimitPoint, UseTicket1, UseTicket10,
       DrawType, Draw1LimitCount, Draw10LimitCount, Draw1FreeLimitCount, Draw10FreeLimitCount,
       IsResetDrawFreeCountDayCycle, RarityRGachaTableID, RaritySRGachaTableID, RaritySSRGachaTableID,
       DrawsLastLowRarity, Priority, ResourceID, ResourceNo, DoorAsset, FirstLoginDrawLimitHour, StartDate, EndDate,
       IsVaried)

FIELDS(GachaTableCatalogue, BASE(Host::RecordObject), GachaTables)
static const Table<&GachaTableCatalogue::GachaTables> gachaTables("GATCatalogue");
// ID repeats across the entries of a table, so one row is not the whole table. With weights 1 and
// 4 the second entry has a share of 4 in 5.
FIELDS(GachaTableCatalogue::MasterData, ID, Weight, ContentID, Pickup)

}
