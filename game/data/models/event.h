#pragma once

#include "engine/core/date_time.h"
#include "game/data/master_types.h"
#include "game/data/models/shop.h"
#include "game/data/treasure_hunter_mission.h"

namespace Orvane::Models {

struct TrialTowerEvent;

struct EventQuest {
    std::string QuestID;
    std::string StageID;
    int Difficulty = 0;  // the recommended level
};

struct ChallengeEvent {
    std::vector<EventQuest> QuestData;  // from easy to hard, as in the other kinds
    std::string ShopID;
    std::string EventBannerName;
    std::string EventTopBackgroundName;
};

// A condition that raises the score of a boss battle.
struct BossBattleChallenge {
    std::string Name;
    Models::ChallengeType ChallengeType = Models::ChallengeType::NoDamage;
    int Value = 0;  // of HP: in ten-thousandths
    ChallengeScoreBonusType ScoreBonusType = ChallengeScoreBonusType::Add;
    int ScoreBonusValue = 0;  // points, or a factor in ten-thousandths
};

struct BossBattleEvent {
    std::string ID;
    std::string BossEnemyID;
    std::vector<EventQuest> QuestData;
    std::string ShopID;
    std::vector<BossBattleChallenge> Challenges;
    std::string EventBannerName;
    std::string EventTopBackgroundName;
};

struct TreasureHunterMission {
    std::string MissionsID;
    std::string ID;
    int MissionsSize = 0;
    Orvane::TreasureHunterMission WinCondition = {};
    int ConditionValue = 0;
    TreasureHunterSubMission SubWinCondition = {};
    int SubConditionValue = 0;
    int Level = 0;
    std::string BonusStageID;
    int BonusStageTime = 0;
    int RateSelected = 0;  // the weight within its set
};

// A set of boss missions. It belongs to the quest at the same place.
struct TreasureHunterMissions {
    std::vector<Models::TreasureHunterMission> TreasureHunterMission;
};

struct TreasureHunterEvent {
    std::string ID;
    std::vector<EventQuest> QuestData;
    std::string ShopID;
    std::vector<std::string> SpecialItem;
    std::vector<ShopItemPtr> SpecialItems;
    std::string ItemsAsset;
    std::string BronzeItemID;
    std::string SilverItemID;
    std::string GoldItemID;
    std::string TreasureMedalItemID;
    std::string EventBannerName;
    std::string EventTopBackgroundName;
    std::string ResourceID;
    std::string UIResourceID;
    int EventInfoCount = 0;
    std::vector<Models::TreasureHunterMissions> TreasureHunterMissions;
};

// A character that is worth more during an event.
struct EventCharacterData {
    std::string ID;
    std::string Name;
    int Rarity = 0;
    Models::Attributes Attributes = Models::Attributes::Nothing;
    int ATKLR = 0;
    int DEF = 0;
    int HP = 0;
    Models::WeaponType WeaponType = Models::WeaponType::None;
    int EventBonusRate = 0;  // percent

    std::string EventBonusRateText() const { return std::to_string(EventBonusRate) + "%"; }
};

struct GameEvent {
    std::string ID;
    GameEventType EventType = GameEventType::Challenge;
    std::string EventID;
    std::string EventName;
    Models::BossBattleEvent BossBattleEvent;  // of these three only the one of its kind is filled
    Models::ChallengeEvent ChallengeEvent;
    Models::TreasureHunterEvent TreasureHunterEvent;
    std::string LogoAsset;
    DateTime StartDate;
    DateTime AchievableEndDate;  // until then it can be played
    DateTime EndDate;            // until then it is shown
    std::string AchievableEndDateString;
    std::vector<std::string> EventBonusCharaIDs;  // may hold empty ids
    std::vector<EventCharacterData> EventBonusCharacterList;
    std::vector<int> EventBonusEffectValues;

    // The towers of a trial tower event, which are loaded only while one runs; else none.
    std::shared_ptr<const TrialTowerEvent> GetTrialTowerEvent() const;
};

using GameEventPtr = std::shared_ptr<const GameEvent>;

// EVN: all events.
struct EventCatalogue : MasterObject {
    static std::shared_ptr<const EventCatalogue> GetModel(const MasterTables& tables, const ItemCatalogue& items);

    ModelList<GameEvent> Events;
};

}
