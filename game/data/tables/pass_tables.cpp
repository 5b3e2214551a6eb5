#include "game/data/tables/pass_tables.h"

namespace Orvane::Models {

FIELDS(SeasonPassMasterCatalogue, BASE(Host::RecordObject), SeasonPasses)
FIELDS(SeasonPassMasterCatalogue::MasterData, ID, Name, PassType, Category, RepeatPoint, ItemType, ItemID, ItemCount,
       StartDate, EndDate, Skipable, BoostRate, BannerImage)

FIELDS(SeasonPassDetailCatalogue, BASE(Host::RecordObject), SeasonPassDetails)
FIELDS(SeasonPassDetailCatalogue::MasterData, ID, SeasonPassID, Tier, PassPoint, Rewards)
FIELDS(SeasonPassDetailCatalogue::Reward, ItemType, ItemID, ItemCount, IsPickup, Boostable)

std::string PassTrack(std::size_t index) { return Name(static_cast<PassRank>(index)); }

}
