/*
 * Binds the four roulette bingo tables to their catalogue names and finds rows by ids built from
 * other ids. An event's id leads to its bingo, and the bingo's id with a sheet number leads to a
 * sheet. That sheet names the roulette and bingo tables, whose rows are then fetched as a group
 * and put in order.
 */
#include "game/data/tables/roulette_tables.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(RouletteBingoCatalogue, BASE(Host::RecordObject), RouletteBingos)
static const Table<&RouletteBingoCatalogue::RouletteBingos> rouletteBingos("RLBCatalogue");
FIELDS(RouletteBingo, ID, SheetCount, RouletteItemType, RouletteItemID, RouletteItemCount, LimitCount, StartDate,
       EndDate)

FIELDS(RouletteBingoSheetCatalogue, BASE(Host::RecordObject), RouletteBingoSheets)
static const Table<&RouletteBingoSheetCatalogue::RouletteBingoSheets> rouletteBingoSheets("RBSCatalogue");
FIELDS(RouletteBingoSheet, ID, RouletteTableID, BingoTableID)

FIELDS(RouletteTableCatalogue, BASE(Host::RecordObject), RouletteTables)
static const Table<&RouletteTableCatalogue::RouletteTables> rouletteTables("RLTCatalogue");
FIELDS(RouletteTable, ID, PositionNo, Prize, ItemType, ItemID, ItemCount, Weight)

FIELDS(BingoTableCatalogue, BASE(Host::RecordObject), BingoTables)
static const Table<&BingoTableCatalogue::BingoTables> bingoTables("BNTCatalogue");
FIELDS(BingoTable, ID, Line, ItemType, ItemID, ItemCount)

namespace {

// Collects addresses of the rows themselves, not copies, so the result outlives the range passed
// in but not a change to the table. Rows with equal values keep the table's order.
template<class Row> std::vector<const Row*> Sorted(const auto& rows, int Row::* column)
{
    std::vector<const Row*> sorted;
    for (const Row& row : rows) sorted.push_back(&row);
    std::stable_sort(sorted.begin(), sorted.end(), [=](auto* a, auto* b) { return a->*column < b->*column; });
    return sorted;
}

}

const RouletteBingo* RouletteBingoCatalogue::GetByEventID(std::string_view eventId) const
{
    // THE0001 becomes RLB0001, for example; null if the table has no such row.
    return RouletteBingos.Find(Replace(eventId, "THE", "RLB"));
}

const RouletteBingoSheet* RouletteBingoSheetCatalogue::GetSheetByRouletteBingoIDAndSheetNo(
    std::string_view rouletteBingoId, int sheetNo) const
{
    // The sheet number is added with at least two digits: sheet 3 of RLB0001 is RBS000103.
    return RouletteBingoSheets.Find(Format("{0}{1:D2}", Replace(rouletteBingoId, "RLB", "RBS"), sheetNo));
}

std::vector<const RouletteTable*> RouletteTableCatalogue::GetTablesById(std::string_view rouletteTableId) const
{
    // An unknown id gives an empty list, not null.
    return Sorted(RouletteTables.All(rouletteTableId), &RouletteTable::PositionNo);
}

std::vector<const BingoTable*> BingoTableCatalogue::GeTablesByID(std::string_view bingoTableId) const
{
    return Sorted(BingoTables.All(bingoTableId), &BingoTable::Line);
}

}
