#pragma once

#include "framework/records/record_object.h"
#include "game/data/item.h"
#include "game/data/tables/rows.h"

// The roulette bingo of a treasure hunt: spins open the cells of a sheet, full lines and sheets give rewards.
namespace Orvane::Models {

// RLB: one roulette bingo for each treasure hunt, THE being RLB in its id.
struct RouletteBingo {
    std::string ID;
    int SheetCount = 0;
    ItemType RouletteItemType = ItemType::NoneItem;  // what a spin costs
    std::string RouletteItemID;
    int RouletteItemCount = 0;
    int LimitCount = 0;
    std::string StartDate;
    std::string EndDate;
};
struct RouletteBingoCatalogue : Host::RecordObject {
    Rows<RouletteBingo, &RouletteBingo::ID> RouletteBingos;

    const RouletteBingo* GetByEventID(std::string_view eventId) const;
};

// RBS: its sheets.
struct RouletteBingoSheet {
    std::string ID;
    std::string RouletteTableID;  // RLT
    std::string BingoTableID;     // BNT
};
struct RouletteBingoSheetCatalogue : Host::RecordObject {
    Rows<RouletteBingoSheet, &RouletteBingoSheet::ID> RouletteBingoSheets;

    const RouletteBingoSheet* GetSheetByRouletteBingoIDAndSheetNo(std::string_view rouletteBingoId, int sheetNo) const;
};

// RLT: the positions of a roulette. Those of one table share its id.
struct RouletteTable {
    std::string ID;
    int PositionNo = 0;  // 1 to 8
    int Prize = 0;
    Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
    std::string ItemID;
    int ItemCount = 0;
    int Weight = 0;
};
struct RouletteTableCatalogue : Host::RecordObject {
    Rows<RouletteTable, &RouletteTable::ID> RouletteTables;

    std::vector<const RouletteTable*> GetTablesById(std::string_view rouletteTableId) const;  // by position
};

// BNT: what full lines give. The lines of one table share its id.
struct BingoTable {
    std::string ID;
    int Line = 0;  // how many lines are full
    Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
    std::string ItemID;
    int ItemCount = 0;
};
struct BingoTableCatalogue : Host::RecordObject {
    Rows<BingoTable, &BingoTable::ID> BingoTables;

    std::vector<const BingoTable*> GeTablesByID(std::string_view bingoTableId) const;  // by line
};

}
