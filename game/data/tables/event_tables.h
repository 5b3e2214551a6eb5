#pragma once

#include "engine/core/columns.h"
#include "framework/records/record_object.h"
#include "game/data/master_types.h"
#include "game/data/tables/rows.h"
#include "game/data/treasure_hunter_mission.h"

namespace Orvane::Models {

// EVN: the events and when they run. What happens in one stands in the table of its kind.
struct EventMasterCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string EventName;
        GameEventType EventType = GameEventType::Challenge;
        std::string EventID;  // THE, CHE, BBE or TWG, by kind
        std::string StartDate;
        std::string AchievableEndDate;       // until then it can be played
        std::string EndDate;                 // until then it is shown
        std::string EventBonusCharaIDs;      // CHR ids with commas between
        std::string EventBonusEffectValues;  // the bonus of each, in percent
    };
    Rows<MasterData, &MasterData::ID> DataList;

    const MasterData* GetEvent(std::string_view ID) const { return DataList.Find(ID); }
};

// CHE: challenge events.
struct ChallengeEventCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string ResourceID;
        std::string QuestID;  // QST ids with commas between
        std::string ShopID;
    };
    Rows<MasterData, &MasterData::ID> ChallengeEvents;

    const MasterData* GetMaster(std::string_view ID) const { return ChallengeEvents.Find(ID); }
};

// BBE: boss battle events.
struct BossBattleEventCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string ResourceID;
        std::string BossEnemyID;  // EMY
        std::string QuestID;      // QST ids with commas between
        std::string ShopID;
        int Index = 0;  // how many of the challenges count
        std::string ChallengeIDA;
        std::string ChallengeIDB;
        std::string ChallengeIDC;
    };
    Rows<MasterData, &MasterData::ID> BossBattleEvents;

    const MasterData* GetMaster(std::string_view ID) const { return BossBattleEvents.Find(ID); }
};

// BBC: what raises the score of a boss battle.
struct BossBattleChallengeCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        Models::ChallengeType ChallengeType = Models::ChallengeType::NoDamage;
        int Value = 0;  // of HP: in ten-thousandths
        ChallengeScoreBonusType BonusType = ChallengeScoreBonusType::Add;
        int BonusValue = 0;  // points, or a factor in ten-thousandths
    };
    Rows<MasterData, &MasterData::ID> BossBattleChallenges;

    const MasterData* GetMaster(std::string_view ID) const { return BossBattleChallenges.Find(ID); }
};

// THE: treasure hunts.
struct TreasureHunterEventCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string ResourceID;
        std::string QuestID;  // QST ids with commas between
        std::string ShopID;
        int Index = 0;             // how many of the special items count
        std::string SpecialItemA;  // SPT
        std::string SpecialItemB;
        std::string SpecialItemC;
        std::string SpecialItemD;
        std::string SpecialItemE;
        std::string ItemAsset;
        std::string BronzeItemID;
        std::string SilverItemID;
        std::string GoldItemID;
        std::string TreasureMedalItemID;
        std::string BossMissionIDs;  // the first THM id of each set, with commas between
        std::string UIResourceID;
        int EventInfoCount = 0;
    };
    Rows<MasterData, &MasterData::ID> TreasureHunterEvents;

    const MasterData* GetMaster(std::string_view ID) const { return TreasureHunterEvents.Find(ID); }
};

// THM: the boss missions of treasure hunts, in sets. The ids of a set end in 0, 1, 2 and so on.
struct TreasureHunterMissionCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string MissionsID;
        int MissionsSize = 0;  // of the set; read from its first row
        Orvane::TreasureHunterMission WinCondition = Orvane::TreasureHunterMission::SpecifiedBossHP;
        int ConditionValue = 0;
        TreasureHunterSubMission SubWinCondition = TreasureHunterSubMission::NONE;
        int SubConditionValue = 0;
        int Level = 0;
        std::string BonusStageID;
        int BonusStageTime = 0;
        int RateSelectedD = 0;  // the weight within the set
    };
    Rows<MasterData, &MasterData::ID> TreasureHunterMissions;

    const MasterData* GetMasterById(std::string_view id) const { return TreasureHunterMissions.Find(id); }
};

}
