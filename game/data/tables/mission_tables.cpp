/*
 * Describes the rows of missions, mission categories, mission rewards and tips, and ties each
 * catalogue to its table. The four pairs of catalogue and table don't depend on each other here.
 */
#include "game/data/tables/mission_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(MissionMasterCatalogue, BASE(Host::RecordObject), Missions)
static const Table<&MissionMasterCatalogue::Missions> missions("MISCatalogue");
// The three clear condition parameters are separate members, so a further one needs its own name
// in this list.
FIELDS(MissionMasterCatalogue::MasterData, ID, MissionType, Priority, SeasonPassCategory, PassPoint, Name,
       ConditionType, ClearConditionCount, ClearConditionParam1, ClearConditionParam2, ClearConditionParam3,
       NextMissionID, RotationDay, TransitionType, TransitionParam, RewardID, StartDate, EndDate, EventID)

FIELDS(MissionCategoryCatalogue, BASE(Host::RecordObject), MissionCategories)
static const Table<&MissionCategoryCatalogue::MissionCategories> missionCategories("MSCCatalogue");
FIELDS(MissionCategoryCatalogue::MasterData, ID, Name, Type, IconAssets, Priority, IsPermanent)

FIELDS(MissionRewardCatalogue, BASE(Host::RecordObject), MissionRewards)
static const Table<&MissionRewardCatalogue::MissionRewards> missionRewards("MRDCatalogue");
FIELDS(MissionRewardCatalogue::MasterData, ID, Name, Index, Contents)

FIELDS(TipsCatalogue, BASE(Host::RecordObject), Tips)
static const Table<&TipsCatalogue::Tips> tips("TIPCatalogue");
// Unlike missions, tips list no StartDate or EndDate, so these columns give a tip no period of its
// own.
FIELDS(TipsCatalogue::MasterData, ID, Description, BackgroundAsset, SceneID, IsHideDLView, EventType, Priority, About)

}
