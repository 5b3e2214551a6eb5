/*
 * Binds the quest, reward, score, party bonus and boss timetable rows to their catalogue names and
 * holds the logic that goes beyond a lookup. Reward rows give up their filled group ids, and a
 * score row is unpacked into numbers. For the timetable, the current time is first turned into a
 * week of the cycle, and the rows are then filtered by week, weekday and, for what is open just
 * now, hour. The lists of rows returned point into the table, so they hold only while it stays
 * unchanged.
 */
#include "game/data/tables/quest_tables.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(QuestMasterCatalogue, BASE(Host::RecordObject), Quests)
static const Table<&QuestMasterCatalogue::Quests> quests("QSTCatalogue");
FIELDS(QuestMasterCatalogue::MasterData, ID, Name, Description, QuestType, Difficulty, RecommendLevel, Cost,
       ReleaseConditionLevel, ReleaseConditionQuestID, Priority, StageID, BossWeakElement, BossEnemyID, BossEnemyName,
       Enemy, NeedCP, ResourceThumb, Icon, EXP, FirstTimeRewardID, ReOpenFirstTimeRewardID, DropRewardID,
       TreasureBoxRewardID, YelloCoinRewardID, RedCoinRewardID, TreasureHuntRewardID, ChallengeRewardID,
       QuestMissionIDs, StartDate, EndDate, IsMulti, IsRush, BGM, BossBGM)

FIELDS(QuestCategoryCatalogue, BASE(Host::RecordObject), QuestCategories)
static const Table<&QuestCategoryCatalogue::QuestCategories> questCategories("QCTCatalogue");
FIELDS(QuestCategoryCatalogue::MasterData, ID, Name, Type, Priority)

FIELDS(QuestMissionCatalogue, BASE(Host::RecordObject), Missions)
static const Table<&QuestMissionCatalogue::Missions> missions("QMICatalogue");
FIELDS(QuestMissionCatalogue::MasterData, ID, Priority, Name, ConditionType, ClearConditionCount, ClearConditionParam1,
       ClearConditionParam2, ClearConditionParam3, RewardType, RewardID, RewardCount)

FIELDS(QuestRewardCatalogue, BASE(Host::RecordObject), QuestRewards)
static const Table<&QuestRewardCatalogue::QuestRewards> questRewards("QRWCatalogue");
FIELDS(QuestRewardCatalogue::MasterData, ID, Name, Groups)
FIELDS(QuestRewardCatalogue::Group, DetailGroupID)

FIELDS(QuestRewardDetailMasterCatalogue, BASE(Host::RecordObject), QuestRewardDetails)
static const Table<&QuestRewardDetailMasterCatalogue::QuestRewardDetails> questRewardDetails("QRDCatalogue");
FIELDS(QuestRewardDetailMasterCatalogue::MasterData, ID, Name, ItemType, ItemID, ItemCount, Weight, Display, StartDate,
       EndDate)

FIELDS(ScoreCatalogue, BASE(Host::RecordObject), Scores)
static const Table<&ScoreCatalogue::Scores> scores("SCRCatalogue");
FIELDS(ScoreCatalogue::MasterData, ID, BossHPRate, BossRushScore, TeamMaxHPScore, ClearTimeRate, RedCoinScore,
       YellowCoinScore, SuccessLiftScore, DifficultyRate)

FIELDS(MultiBonusCatalogue, BASE(Host::RecordObject), MultiBonuses)
static const Table<&MultiBonusCatalogue::MultiBonuses> multiBonuses("MLBCatalogue");
FIELDS(MultiBonusData, ID, No, QuestID, DiffCP, Rate, DropBonus, DropRewardID)

FIELDS(BossCycleQuest, BASE(Host::RecordObject), BossCycleQuests)
static const Table<&BossCycleQuest::BossCycleQuests> bossCycleQuests("BCQCatalogue");
FIELDS(BossCycleQuestData, ID, No, Group, DayOfWeek, StartHour, QuestID)

std::vector<std::string> QuestRewardCatalogue::MasterData::GetGroupIds() const
{
    std::vector<std::string> ids;
    for (const auto& [id] : Groups) {
        // Unused columns are skipped and the gaps close: with only DetailGroupID1 and
        // DetailGroupID3 filled, the result has two ids, at 0 and 1. A position in it is therefore
        // no column number.
        if (!IsNone(id)) ids.push_back(id);
    }
    return ids;
}

ScoreData ScoreCatalogue::MasterData::Data() const
{
    // The values are matched by position, and all seven are ints, so a changed order in ScoreData
    // would still compile and mix them up.
    ScoreData data{BossHPRate,   BossRushScore,   TeamMaxHPScore,   ClearTimeRate,
                   RedCoinScore, YellowCoinScore, SuccessLiftScore, {}};
    // The place in the list is the difficulty less one: "100,150" puts 100 at index 0 for
    // difficulty 1 and 150 at index 1 for difficulty 2.
    for (const auto& rate : Split(DifficultyRate, ",")) data.DifficultyRate.push_back(ParseNumber<int>(rate));
    return data;
}

bool BossCycleQuestData::IsInRangeHour(const DateTime& currentTime) const
{
    const int hour = currentTime.Hour();
    // The ranges include their first hour and exclude their last, so 12:00 belongs to slot 1 and
    // no hour falls into two slots.
    if (StartHour == 0) return hour >= 4 && hour < 12;
    if (StartHour == 1) return hour >= 12 && hour < 20;
    // This slot runs over midnight, so either side is enough: 23 passes by the first test, 3 by
    // the second.
    return hour >= 20 || hour < 4;
}

DateTime BossCycleQuestData::GetEndDateTime(const DateTime& currentTime) const
{
    const int end = StartHour == 0 ? 12 : StartHour == 1 ? 20 : 4;
    const auto today = currentTime.Date() + TimeSpan(end, 0, 0);
    // An end hour already reached today means the one tomorrow. For the night slot, 22:00 gives
    // 4:00 of the next day, while 2:00 gives 4:00 of the same day.
    return currentTime.Hour() >= end ? today + TimeSpan(1, 0, 0, 0) : today;
}

int BossCycleQuest::GetBossCycleQuestWeek(const DateTime& currentTime) const
{
    int weeks = 0;
    // The highest Group sets the length of the cycle, so a week without rows in between still
    // takes its turn.
    for (const auto& row : BossCycleQuests) weeks = std::max(weeks, row.Group);
    // Without this an empty table would lead to a remainder by zero below.
    if (weeks < 1) return 0;
    // Whole days since the base are cut to whole weeks and wrapped. With 3 weeks, day 23 gives 23
    // / 7 = 3, 3 % 3 = 0, and so week 1 again.
    return (currentTime - BaseDateTime).Days() / WeekDaysCount % weeks + 1;
}

std::vector<const BossCycleQuestData*> BossCycleQuest::GetIsInRangeDateTime(const DateTime& currentTime) const
{
    const int week = GetBossCycleQuestWeek(currentTime);
    // Four hours back, because the day begins at four: Monday 2:00 still counts as Sunday and
    // finds Sunday's night slot.
    const auto day = (currentTime - TimeSpan(4, 0, 0)).DayOfWeek();
    std::vector<const BossCycleQuestData*> open;
    for (const auto& row : BossCycleQuests) {
        if (row.Group == week && row.WeekType() == day && row.IsInRangeHour(currentTime)) open.push_back(&row);
    }
    return open;
}

std::vector<const BossCycleQuestData*> BossCycleQuest::GetIsInRangeDay(const DateTime& currentTime) const
{
    const int week = GetBossCycleQuestWeek(currentTime);
    std::vector<const BossCycleQuestData*> open;
    for (const auto& row : BossCycleQuests) {
        // Hours aren't compared, so the rows of all slots of the day are returned, in the table's
        // order.
        if (row.Group == week && row.WeekType() == currentTime.DayOfWeek()) open.push_back(&row);
    }
    return open;
}

}
