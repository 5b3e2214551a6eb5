/*
 * Describes the columns of the season passes and their tiers and binds the two lists to their
 * catalogue names. PassTrack turns a track's index into the name of the PassRank with that value.
 */
#include "game/data/tables/pass_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(SeasonPassMasterCatalogue, BASE(Host::RecordObject), SeasonPasses)
static const Table<&SeasonPassMasterCatalogue::SeasonPasses> seasonPasses("SEPCatalogue");
FIELDS(SeasonPassMasterCatalogue::MasterData, ID, Name, PassType, Category, RepeatPoint, ItemType, ItemID, ItemCount,
       StartDate, EndDate, Skipable, BoostRate, BannerImage)

FIELDS(SeasonPassDetailCatalogue, BASE(Host::RecordObject), SeasonPassDetails)
static const Table<&SeasonPassDetailCatalogue::SeasonPassDetails> seasonPassDetails("SEDCatalogue");
// Rewards stands for three sets of the Reward fields, with PassTrack supplying the ending of each
// set's column names.
FIELDS(SeasonPassDetailCatalogue::MasterData, ID, SeasonPassID, Tier, PassPoint, Rewards)
FIELDS(SeasonPassDetailCatalogue::Reward, BASE(ItemColumns), IsPickup, Boostable)

std::string PassTrack(std::size_t index) { return Name(static_cast<PassRank>(index)); }

}
