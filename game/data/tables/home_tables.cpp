#include "game/data/tables/home_tables.h"

namespace Orvane::Models {

FIELDS(HomeBannerCatalogue, BASE(Host::RecordObject), HomeBanners)
FIELDS(HomeBannerCatalogue::MasterData, ID, BackgroundAsset, TransitionType, SceneParameter, Priority, StartDate,
       EndDate)
FIELDS(LoginAnnounceCatalogue, BASE(Host::RecordObject), LoginAnnounces)

FIELDS(LoginBonusCatalogue, BASE(Host::RecordObject), LoginBonuses)
FIELDS(LoginBonusCatalogue::MasterData, ID, Name, BonusType, LoginBonusRewardID, ResourceID, Priority, LoopFlag,
       StartDate, EndDate)

FIELDS(LoginBonusRewardCatalogue, BASE(Host::RecordObject), LoginBonusRewards)
FIELDS(LoginBonusRewardCatalogue::MasterData, ID, PresentMessageID, ItemType, ItemID, ItemCount)

FIELDS(HomeStage, BASE(Host::RecordObject), HomeStages)
FIELDS(HomeStageData, ID, Name, StageID, DropItemRate, RetentionHourCoinCount, RetentionHourItemCount,
       RewardCoinTableID, RewardItemTableID)

}
