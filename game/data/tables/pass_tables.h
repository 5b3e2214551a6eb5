#pragma once

#include "engine/core/columns.h"
#include "framework/records/record_object.h"
#include "game/data/master_types.h"
#include "game/data/tables/item_tables.h"

namespace Orvane::Models {

// SEP: the season and event passes.
struct SeasonPassMasterCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        SeasonPassType PassType = SeasonPassType::None;
        std::string Category;
        int RepeatPoint = 0;                                     // for each reward after the last tier; 0 for none
        Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;  // that reward
        std::string ItemID;
        int ItemCount = 0;
        std::string StartDate;
        std::string EndDate;
        bool Skipable = false;  // tiers can be skipped for orbs
        int BoostRate = 0;
        std::string BannerImage;
    };
    Rows<MasterData, &MasterData::ID> SeasonPasses;
};

std::string PassTrack(std::size_t index);  // "Normal", "Gold", "Black"

// SED: the tiers of the passes, with one reward on each of three tracks.
struct SeasonPassDetailCatalogue : Host::RecordObject {
    struct Reward : ItemColumns {
        bool IsPickup = false;
        bool Boostable = false;
    };
    struct MasterData {
        std::string ID;
        std::string SeasonPassID;
        int Tier = 0;
        int PassPoint = 0;                      // from the start of the pass
        Columns<Reward, 3, PassTrack> Rewards;  // ItemTypeNormal to BoostableBlack
    };
    Rows<MasterData, &MasterData::ID, &MasterData::SeasonPassID> SeasonPassDetails;

    auto GetSeasonPassDetailsBySeasonPassId(std::string_view seasonPassId) const
    {
        return SeasonPassDetails.All<&MasterData::SeasonPassID>(seasonPassId);
    }
};

}
