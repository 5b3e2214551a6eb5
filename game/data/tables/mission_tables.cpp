#include "game/data/tables/mission_tables.h"

namespace Orvane::Models {

FIELDS(MissionMasterCatalogue, BASE(Host::RecordObject), Missions)
FIELDS(MissionMasterCatalogue::MasterData, ID, MissionType, Priority, SeasonPassCategory, PassPoint, Name,
       ConditionType, ClearConditionCount, ClearConditionParam1, ClearConditionParam2, ClearConditionParam3,
       NextMissionID, RotationDay, TransitionType, TransitionParam, RewardID, StartDate, EndDate, EventID)

FIELDS(MissionCategoryCatalogue, BASE(Host::RecordObject), MissionCategories)
FIELDS(MissionCategoryCatalogue::MasterData, ID, Name, Type, IconAssets, Priority, IsPermanent)

FIELDS(MissionRewardCatalogue, BASE(Host::RecordObject), MissionRewards)
FIELDS(MissionRewardCatalogue::MasterData, ID, Name, Index, Contents)
FIELDS(MissionRewardCatalogue::Content, ItemType, ItemID, ItemCount)

FIELDS(TipsCatalogue, BASE(Host::RecordObject), Tips)
FIELDS(TipsCatalogue::MasterData, ID, Description, BackgroundAsset, SceneID, IsHideDLView, EventType, Priority)

}
