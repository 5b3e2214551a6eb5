/*
 * Describes the rows of banners, announcements, login bonuses, their rewards and home stages, and
 * ties each catalogue to its table. A login bonus reaches its rewards through the ids in
 * LoginBonusRewardID.
 */
#include "game/data/tables/home_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(HomeBannerCatalogue, BASE(Host::RecordObject), HomeBanners)
static const Table<&HomeBannerCatalogue::HomeBanners> homeBanners("HBNCatalogue");
// Serves announcements too, since LoginAnnounceCatalogue uses the same row type; a field added
// here concerns both tables.
FIELDS(HomeBannerCatalogue::MasterData, ID, BackgroundAsset, TransitionType, SceneParameter, Priority, StartDate,
       EndDate)
FIELDS(LoginAnnounceCatalogue, BASE(Host::RecordObject), LoginAnnounces)
static const Table<&LoginAnnounceCatalogue::LoginAnnounces> loginAnnounces("LANCatalogue");

FIELDS(LoginBonusCatalogue, BASE(Host::RecordObject), LoginBonuses)
static const Table<&LoginBonusCatalogue::LoginBonuses> loginBonuses("LGBCatalogue");
// With three reward ids and LoopFlag set, the fourth day gives the first reward again.
FIELDS(LoginBonusCatalogue::MasterData, ID, Name, BonusType, LoginBonusRewardID, ResourceID, Priority, LoopFlag,
       StartDate, EndDate)

FIELDS(LoginBonusRewardCatalogue, BASE(Host::RecordObject), LoginBonusRewards)
static const Table<&LoginBonusRewardCatalogue::LoginBonusRewards> loginBonusRewards("LBRCatalogue");
FIELDS(LoginBonusRewardCatalogue::MasterData, ID, PresentMessageID, ItemType, ItemID, ItemCount)

FIELDS(HomeStage, BASE(Host::RecordObject), HomeStages)
static const Table<&HomeStage::HomeStages> homeStages("HomeStage");
// A DropItemRate of 2500 is a chance of one in four.
FIELDS(HomeStageData, ID, Name, StageID, DropItemRate, RetentionHourCoinCount, RetentionHourItemCount,
       RewardCoinTableID, RewardItemTableID)

}
