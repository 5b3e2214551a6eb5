#pragma once

#include "framework/records/record_object.h"
#include "game/data/master_types.h"
#include "game/data/rarity.h"
#include "game/data/tables/rows.h"

namespace Orvane::Models {

// GAH: the gachas.
struct GachaCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        std::string Description;
        GachaType Type = GachaType::PaidOrb;
        int PaidOrbPerDraw = 0;
        bool IsLimitPoint = false;  // collects points
        std::string UseTicket1;     // an item, or "None"
        std::string UseTicket10;
        GachaDrawableType DrawType = GachaDrawableType::Single;
        int Draw1LimitCount = 0;  // of all four: -1 for no limit, 0 for never
        int Draw10LimitCount = 0;
        int Draw1FreeLimitCount = 0;
        int Draw10FreeLimitCount = 0;
        bool IsResetDrawFreeCountDayCycle = false;
        std::string RarityRGachaTableID;  // GAT
        std::string RaritySRGachaTableID;
        std::string RaritySSRGachaTableID;
        Rarity DrawsLastLowRarity = Rarity::R;
        int Priority = 0;
        std::string ResourceID;
        int ResourceNo = 0;
        std::string DoorAsset;
        int FirstLoginDrawLimitHour = 0;  // open so long after the account was made; below 1 for always
        std::string StartDate;
        std::string EndDate;
        bool IsVaried = false;  // new friends come first
    };
    Rows<MasterData, &MasterData::ID> Gachas;
};

// GAT: what can be drawn. The entries of one table share its id.
struct GachaTableCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        int Weight = 0;
        std::string ContentID;  // CHR
        bool Pickup = false;
    };
    Rows<MasterData, &MasterData::ID> GachaTables;
};

}
