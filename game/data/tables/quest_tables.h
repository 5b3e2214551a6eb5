#pragma once

#include "engine/core/columns.h"
#include "engine/core/date_time.h"
#include "framework/records/record_object.h"
#include "game/data/item.h"
#include "game/data/master_types.h"
#include "game/data/tables/rows.h"
#include "game/rules/mission_condition.h"

namespace Orvane::Models {

// QST: the quests.
struct QuestMasterCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        std::string Description;
        Models::QuestType QuestType = Models::QuestType::None;
        int Difficulty = 0;
        int RecommendLevel = 0;
        int Cost = 0;  // in tokens
        int ReleaseConditionLevel = 0;
        std::string ReleaseConditionQuestID;  // or "None"
        int Priority = 0;
        std::string StageID;
        Attributes BossWeakElement = Attributes::Nothing;
        std::string BossEnemyID;
        std::string BossEnemyName;
        std::string Enemy;  // EMY ids with commas between
        int NeedCP = 0;
        std::string ResourceThumb;
        std::string Icon;
        std::string EXP;
        std::string FirstTimeRewardID;  // QRW, or "None"; the same for those below
        std::string ReOpenFirstTimeRewardID;
        std::string DropRewardID;
        std::string TreasureBoxRewardID;
        std::string YelloCoinRewardID;
        std::string RedCoinRewardID;
        std::string TreasureHuntRewardID;
        std::string ChallengeRewardID;
        std::string QuestMissionIDs;  // QMI ids with commas between
        std::string StartDate;
        std::string EndDate;
        bool IsMulti = false;
        bool IsRush = false;
        std::string BGM;
        std::string BossBGM;  // instead of his own
    };
    Rows<MasterData, &MasterData::ID, &MasterData::StageID> Quests;

    const MasterData* GetMaster(std::string_view ID) const { return Quests.Find(ID); }
};

// QCT: the categories of the quest menu.
struct QuestCategoryCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        QuestType Type = QuestType::None;
        int Priority = 0;
    };
    Rows<MasterData, &MasterData::ID> QuestCategories;
};

// QMI: tasks within a quest. The server judges them.
struct QuestMissionCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        int Priority = 0;
        std::string Name;
        MissionCondition ConditionType = {};
        int ClearConditionCount = 0;
        std::string ClearConditionParam1;
        std::string ClearConditionParam2;
        std::string ClearConditionParam3;
        ItemType RewardType = ItemType::NoneItem;
        std::string RewardID;
        int RewardCount = 0;
    };
    Rows<MasterData, &MasterData::ID> Missions;

    const MasterData* GetMaster(std::string_view ID) const { return Missions.Find(ID); }
};

// QRW: reward tables, each of up to twenty groups.
struct QuestRewardCatalogue : Host::RecordObject {
    struct Group {
        std::string DetailGroupID;  // QRD, "None" or empty
    };
    struct MasterData {
        std::string ID;
        std::string Name;
        Columns<Group, 20, ByNumber> Groups;  // DetailGroupID1 to 20

        std::vector<std::string> GetGroupIds() const;
    };
    Rows<MasterData, &MasterData::ID> QuestRewards;

    const MasterData* GetMaster(std::string_view ID) const { return QuestRewards.Find(ID); }
};

// QRD: the entries of the reward groups. Those of one group share its id.
struct QuestRewardDetailMasterCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
        std::string ItemID;
        int ItemCount = 0;
        int Weight = 0;
        bool Display = false;
        std::string StartDate;  // empty or "None": always
        std::string EndDate;
    };
    Rows<MasterData, &MasterData::ID> QuestRewardDetails;
};

struct ScoreData {
    int BossHPRate = 0;  // percentages, as are those named rates below
    int BossRushScore = 0;
    int TeamMaxHPScore = 0;
    int ClearTimeRate = 0;
    int RedCoinScore = 0;
    int YellowCoinScore = 0;
    int SuccessLiftScore = 0;
    std::vector<int> DifficultyRate;  // from difficulty 1 on
};

// SCR: what counts how much in a score. Only the first row is used.
struct ScoreCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        int BossHPRate = 0;
        int BossRushScore = 0;
        int TeamMaxHPScore = 0;
        int ClearTimeRate = 0;
        int RedCoinScore = 0;
        int YellowCoinScore = 0;
        int SuccessLiftScore = 0;
        std::string DifficultyRate;  // percentages by difficulty with commas between

        ScoreData Data() const;  // throws a FormatException if one of them isn't a number
    };
    Rows<MasterData, &MasterData::ID> Scores;
};

// MLB: what a party earns by its combined strength, in steps for each quest.
struct MultiBonusData {
    std::string ID;
    int No = 0;
    std::string QuestID;
    int DiffCP = 0;  // the step applies from this strength on
    int Rate = 0;
    int DropBonus = 0;
    std::string DropRewardID;
};
struct MultiBonusCatalogue : Host::RecordObject {
    Rows<MultiBonusData, &MultiBonusData::ID, &MultiBonusData::QuestID> MultiBonuses;

    auto GetMultiBonusData(std::string_view questID) const
    {
        return MultiBonuses.All<&MultiBonusData::QuestID>(questID);
    }
};

// BCQ: a timetable of boss quests that repeats after some weeks. Weeks and days begin at four in the morning.
struct BossCycleQuestData {
    std::string ID;
    int No = 0;
    int Group = 0;      // the week, from 1
    int DayOfWeek = 0;  // 0 for Sunday
    int StartHour = 0;  // 0: from 4 to 12, 1: from 12 to 20, else: from 20 to 4 of the next day
    std::string QuestID;

    engine::DayOfWeek WeekType() const { return static_cast<engine::DayOfWeek>(DayOfWeek); }
    bool IsInRangeHour(const DateTime& currentTime) const;
    DateTime GetEndDateTime(const DateTime& currentTime) const;  // when the hours around this time end
};
struct BossCycleQuest : Host::RecordObject {
    static constexpr int WeekDaysCount = 7;
    const DateTime BaseDateTime{2023, 7, 30, 4, 0, 0};  // a Sunday

    Rows<BossCycleQuestData, &BossCycleQuestData::ID> BossCycleQuests;

    int GetBossCycleQuestWeek(const DateTime& currentTime) const;  // 0 if the table is empty
    std::vector<const BossCycleQuestData*> GetIsInRangeDateTime(const DateTime& currentTime) const;  // open just now
    std::vector<const BossCycleQuestData*> GetIsInRangeDay(const DateTime& currentTime) const;  // of the calendar day
};

}
