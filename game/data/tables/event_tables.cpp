/*
 * Describes the rows of events and of the tables behind them, and ties each catalogue to its
 * table. An event's EventType decides in which table its EventID is to be looked up. Boss battles
 * lead on to challenges, and treasure hunts to missions.
 */
#include "game/data/tables/event_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(EventMasterCatalogue, BASE(Host::RecordObject), DataList)
static const Table<&EventMasterCatalogue::DataList> dataList("EVNCatalogue");
// The two bonus lists pair up by position: with values 10,20 the second character gets 20 percent,
// so edit both lists together.
FIELDS(EventMasterCatalogue::MasterData, ID, EventName, EventType, EventID, StartDate, AchievableEndDate, EndDate,
       EventBonusCharaIDs, EventBonusEffectValues)

FIELDS(ChallengeEventCatalogue, BASE(Host::RecordObject), ChallengeEvents)
static const Table<&ChallengeEventCatalogue::ChallengeEvents> challengeEvents("CHECatalogue");
FIELDS(ChallengeEventCatalogue::MasterData, ID, ResourceID, QuestID, ShopID)

FIELDS(BossBattleEventCatalogue, BASE(Host::RecordObject), BossBattleEvents)
static const Table<&BossBattleEventCatalogue::BossBattleEvents> bossBattleEvents("BBECatalogue");
// Index is a count and not a position: at 2, two of the three challenges count.
FIELDS(BossBattleEventCatalogue::MasterData, ID, ResourceID, BossEnemyID, QuestID, ShopID, Index, ChallengeIDA,
       ChallengeIDB, ChallengeIDC)

FIELDS(BossBattleChallengeCatalogue, BASE(Host::RecordObject), BossBattleChallenges)
static const Table<&BossBattleChallengeCatalogue::BossBattleChallenges> bossBattleChallenges("BBCCatalogue");
// BonusType decides how BonusValue is read: as a factor, 15000 turns 1000 points into 1500, while
// with Add it is 15000 points.
FIELDS(BossBattleChallengeCatalogue::MasterData, ID, Name, ChallengeType, Value, BonusType, BonusValue)

FIELDS(TreasureHunterEventCatalogue, BASE(Host::RecordObject), TreasureHunterEvents)
static const Table<&TreasureHunterEventCatalogue::TreasureHunterEvents> treasureHunterEvents("THECatalogue");
FIELDS(TreasureHunterEventCatalogue::MasterData, ID, ResourceID, QuestID, ShopID, Index, SpecialItemA, SpecialItemB,
       SpecialItemC, SpecialItemD, SpecialItemE, ItemAsset, BronzeItemID, SilverItemID, GoldItemID, TreasureMedalItemID,
       BossMissionIDs, UIResourceID, EventInfoCount)

FIELDS(TreasureHunterMissionCatalogue, BASE(Host::RecordObject), TreasureHunterMissions)
static const Table<&TreasureHunterMissionCatalogue::TreasureHunterMissions> treasureHunterMissions("THMCatalogue");
// A set with MissionsSize 3 has ids ending in 0, 1 and 2. Adding a mission means raising the size
// in the set's first row.
FIELDS(TreasureHunterMissionCatalogue::MasterData, ID, MissionsID, MissionsSize, WinCondition, ConditionValue,
       SubWinCondition, SubConditionValue, Level, BonusStageID, BonusStageTime, RateSelectedD)

}
