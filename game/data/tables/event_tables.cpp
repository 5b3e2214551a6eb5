#include "game/data/tables/event_tables.h"

namespace Orvane::Models {

FIELDS(EventMasterCatalogue, BASE(Host::RecordObject), DataList)
FIELDS(EventMasterCatalogue::MasterData, ID, EventName, EventType, EventID, StartDate, AchievableEndDate, EndDate,
       EventBonusCharaIDs, EventBonusEffectValues)

FIELDS(ChallengeEventCatalogue, BASE(Host::RecordObject), ChallengeEvents)
FIELDS(ChallengeEventCatalogue::MasterData, ID, ResourceID, QuestID, ShopID)

FIELDS(BossBattleEventCatalogue, BASE(Host::RecordObject), BossBattleEvents)
FIELDS(BossBattleEventCatalogue::MasterData, ID, ResourceID, BossEnemyID, QuestID, ShopID, Index, ChallengeIDA,
       ChallengeIDB, ChallengeIDC)

FIELDS(BossBattleChallengeCatalogue, BASE(Host::RecordObject), BossBattleChallenges)
FIELDS(BossBattleChallengeCatalogue::MasterData, ID, Name, ChallengeType, Value, BonusType, BonusValue)

FIELDS(TreasureHunterEventCatalogue, BASE(Host::RecordObject), TreasureHunterEvents)
FIELDS(TreasureHunterEventCatalogue::MasterData, ID, ResourceID, QuestID, ShopID, Index, SpecialItemA, SpecialItemB,
       SpecialItemC, SpecialItemD, SpecialItemE, ItemAsset, BronzeItemID, SilverItemID, GoldItemID, TreasureMedalItemID,
       BossMissionIDs, UIResourceID, EventInfoCount)

FIELDS(TreasureHunterMissionCatalogue, BASE(Host::RecordObject), TreasureHunterMissions)
FIELDS(TreasureHunterMissionCatalogue::MasterData, ID, MissionsID, MissionsSize, WinCondition, ConditionValue,
       SubWinCondition, SubConditionValue, Level, BonusStageID, BonusStageTime, RateSelectedD)

}
