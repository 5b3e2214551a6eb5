#pragma once

#include "engine/core/date_time.h"
#include "game/data/master_types.h"
#include "game/data/models/item_catalogue.h"

namespace Orvane::Models {

// An entry of a reward group.
struct QuestRewardDetail {
    std::string Name;
    std::string GroupID;
    ItemType Type = ItemType::NoneItem;
    std::string ItemID;
    int Number = 0;
    int Weight = 0;
    bool IsDated = false;
    DateTime StartDateTime;
    DateTime EndDateTime;
    bool Display = false;

    bool IsEnable(DateTime time) const;
};

using QuestRewardDetailPtr = std::shared_ptr<const QuestRewardDetail>;

// QRD: the reward groups.
struct QuestRewardDetailCatalogue : MasterObject {
    static std::shared_ptr<const QuestRewardDetailCatalogue> GetModel(const MasterTables& tables);

    std::vector<QuestRewardDetailPtr> RewardDetails;

    std::vector<QuestRewardDetailPtr> GetRewardsByID(const std::string& groupId, DateTime now) const;  // offered now
    // Those of all groups, each item once.
    std::vector<QuestRewardDetailPtr> GetRewards(const std::vector<std::string>& groupIds, DateTime now) const;

private:
    std::unordered_map<std::string, std::vector<QuestRewardDetailPtr>> _byGroup;
};

struct QuestMission {
    std::string ID;
    std::string Name;
    ItemType RewardType = ItemType::NoneItem;
    std::string RewardID;
    int RewardCount = 0;
};

struct Quest {
    static constexpr int Max_Difficulty = 5;

    std::string ID;
    std::string Name;
    std::string Description;
    QuestType Type = QuestType::None;
    int ReleaseConditionLevel = 0;
    std::string ReleaseConditionQuest;  // or "None"
    int Priority = 0;
    DateTime GetStartDate;
    DateTime GetEndDate;
    Attributes BossWeakElement = Attributes::Nothing;
    WeaponType BossWeakWeapon = WeaponType::None;
    int StaminaCost = 0;
    int NeedCP = 0;
    std::string BossEnemyID;
    std::string BossEnemyName;
    int Difficulty = 0;
    std::vector<std::string> EnemyNames;  // empty for an unknown enemy
    std::string ThumbName;
    std::string IconName;
    std::vector<std::string> FirstTimeRewardIds;  // reward groups, like those below
    std::vector<std::string> ReOpenFirstTimeRewardIds;
    std::vector<std::string> ShowingRewardIds;
    std::vector<std::string> TreHunItemIds;
    std::string StageID;
    int RecommendLevel = 0;
    std::string BGM;
    std::string BossBGM;  // empty: each boss has his own
    bool IsMulti = false;
    bool IsRush = false;
    std::vector<QuestMission> QuestMissions;

    // What these groups offer now.
    static std::vector<QuestRewardDetailPtr> GetRewards(const std::vector<std::string>& groupIds);
};

using QuestPtr = std::shared_ptr<const Quest>;

struct QuestCategory {
    std::string Name;
    QuestType Type = QuestType::None;
    int Priority = 0;
};

// QST and QCT: all quests and the categories of their menu.
struct QuestCatalogue : MasterObject {
    static std::shared_ptr<const QuestCatalogue> GetModel(const MasterTables& tables);

    ModelList<Quest> Quests;
    std::vector<QuestCategory> QuestCategories;

    QuestPtr GetQuest(std::string_view questId) const { return Quests.Find(questId); }  // none for an unknown id
};

}
