/*
 * Builds the quest catalogue and the catalogue of quest reward groups, and answers which rewards
 * are on offer at a given time. A quest stores just the ids of its reward groups.
 * Quest::GetRewards later resolves them against the loaded QuestRewardDetailCatalogue with the
 * current time, so what is offered can change while the quest model stays the same. That catalogue
 * must be loaded before the call.
 */
#include "game/data/models/quest.h"

#include <algorithm>

#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/tables/enemy_tables.h"
#include "game/data/tables/quest_tables.h"

namespace Orvane::Models {

namespace {

// The caller picks the fallback, and so decides what an unreadable date means: a span that is
// empty or one that is open.
DateTime DateOr(const std::string& text, DateTime fallback)
{
    DateTime date;
    return DateTime::TryParse(text, date) ? date : fallback;
}

// A row without a reward is normal and gives no groups, but an id that is given has to exist in
// the reward table.
std::vector<std::string> GroupsOf(const QuestRewardCatalogue& rewards, const std::string& id)
{
    if (IsNone(id)) return {};
    return Need(rewards.GetMaster(id), id).GetGroupIds();
}

// Keeps the order in which ids first appear and also drops repeats within the added list: A, B
// plus B, C, C gives A, B, C.
void AddNew(std::vector<std::string>& ids, const std::vector<std::string>& more)
{
    for (const auto& id : more) {
        if (std::find(ids.begin(), ids.end(), id) == ids.end()) ids.push_back(id);
    }
}

void FillQuest(const QuestMasterCatalogue::MasterData& row, const MasterTables& tables, Quest& quest)
{
    quest.Name = row.Name;
    quest.Description = row.Description;
    quest.Type = row.QuestType;
    quest.ReleaseConditionLevel = row.ReleaseConditionLevel;
    // Whatever IsNone accepts as no quest is turned into the one text "None", so readers have a
    // single value to compare with.
    quest.ReleaseConditionQuest = IsNone(row.ReleaseConditionQuestID) ? "None" : row.ReleaseConditionQuestID;
    quest.Priority = row.Priority;
    quest.GetStartDate = DateOr(row.StartDate, DateTime::MinValue);
    quest.GetEndDate = DateOr(row.EndDate, DateTime::MinValue);
    quest.BossWeakElement = row.BossWeakElement;
    quest.StaminaCost = row.Cost;
    quest.NeedCP = row.NeedCP;
    quest.BossEnemyID = row.BossEnemyID;
    quest.BossEnemyName = row.BossEnemyName;
    quest.Difficulty = row.Difficulty;
    for (const auto& id : Split(row.Enemy, ",")) {
        const auto* enemy = tables.Get<EnemyCatalogue>().GetEnemy(id);
        // An unknown enemy still takes a place, so the names line up with the ids in the row: for
        // "E1,E2" with E1 unknown, the second name is still that of E2.
        quest.EnemyNames.push_back(enemy ? enemy->Name : "");
    }
    quest.ThumbName = Picture(row.ResourceThumb);
    quest.IconName = Picture(row.Icon);

    const auto& rewards = tables.Get<QuestRewardCatalogue>();
    quest.FirstTimeRewardIds = GroupsOf(rewards, row.FirstTimeRewardID);
    quest.ReOpenFirstTimeRewardIds = GroupsOf(rewards, row.ReOpenFirstTimeRewardID);
    // Drop, treasure box and challenge groups are merged for display in this order, each group
    // once. First-time and treasure hunt groups stay in lists of their own.
    for (const auto* id : {&row.DropRewardID, &row.TreasureBoxRewardID, &row.ChallengeRewardID}) {
        AddNew(quest.ShowingRewardIds, GroupsOf(rewards, *id));
    }
    quest.TreHunItemIds = GroupsOf(rewards, row.TreasureHuntRewardID);

    quest.StageID = row.StageID;
    quest.RecommendLevel = row.RecommendLevel;
    quest.BGM = row.BGM;
    quest.BossBGM = row.BossBGM;
    quest.IsMulti = row.IsMulti;
    quest.IsRush = row.IsRush;
    for (const auto& id : Ids(row.QuestMissionIDs)) {
        const auto& mission = Need(tables.Get<QuestMissionCatalogue>().GetMaster(id), id);
        quest.QuestMissions.push_back(
            {mission.ID, mission.Name, mission.RewardType, mission.RewardID, mission.RewardCount});
    }
}

}

std::shared_ptr<const QuestCatalogue> QuestCatalogue::GetModel(const MasterTables& tables)
{
    const auto model = std::make_shared<QuestCatalogue>();
    model->MasterName = "QSTCatalogue";
    model->Quests = ShareEach<Quest>("QSTCatalogue", tables.Get<QuestMasterCatalogue>().Quests,
                                     [&](const auto& row, Quest& quest) { FillQuest(row, tables, quest); });
    for (const auto& row : tables.Get<QuestCategoryCatalogue>().QuestCategories) {
        model->QuestCategories.push_back({row.Name, row.Type, row.Priority});
    }
    return model;
}

// Both ends of the span count as inside. An entry without dates depends on Display alone.
bool QuestRewardDetail::IsEnable(DateTime time) const
{
    return Display && (!IsDated || (StartDateTime <= time && time <= EndDateTime));
}

std::shared_ptr<const QuestRewardDetailCatalogue> QuestRewardDetailCatalogue::GetModel(const MasterTables& tables)
{
    const auto model = std::make_shared<QuestRewardDetailCatalogue>();
    model->MasterName = "QRDCatalogue";
    for (const auto& row : tables.Get<QuestRewardDetailMasterCatalogue>().QuestRewardDetails) {
        const auto detail = std::make_shared<QuestRewardDetail>();
        detail->Name = row.Name;
        // The row's ID names the group, not the entry, so several rows may carry the same one.
        // That is why these details are not kept in a ModelList, which finds just the first of an
        // id.
        detail->GroupID = row.ID;
        detail->Type = row.ItemType;
        detail->ItemID = row.ItemID;
        detail->Number = row.ItemCount;
        detail->Weight = row.Weight;
        detail->Display = row.Display;
        // The start text alone decides this. When it is none, IsEnable looks at neither date.
        detail->IsDated = !IsNone(row.StartDate);
        // A date that can't be read leaves an empty span, in which nothing is offered.
        detail->StartDateTime = DateOr(row.StartDate, DateTime::MaxValue);
        detail->EndDateTime = DateOr(row.EndDate, DateTime::MinValue);
        model->RewardDetails.push_back(detail);
        // The list and the group share the same object.
        model->_byGroup[row.ID].push_back(detail);
    }
    return model;
}

// Keeps entries of type NoneItem and repeated items, which GetRewards filters out. An unknown
// group gives an empty list.
std::vector<QuestRewardDetailPtr> QuestRewardDetailCatalogue::GetRewardsByID(const std::string& groupId,
                                                                             DateTime now) const
{
    std::vector<QuestRewardDetailPtr> offered;
    const auto group = _byGroup.find(groupId);
    if (group == _byGroup.end()) return offered;
    for (const auto& detail : group->second) {
        if (detail->IsEnable(now)) offered.push_back(detail);
    }
    return offered;
}

std::vector<QuestRewardDetailPtr> QuestRewardDetailCatalogue::GetRewards(const std::vector<std::string>& groupIds,
                                                                         DateTime now) const
{
    std::vector<QuestRewardDetailPtr> rewards;
    for (const auto& groupId : groupIds) {
        for (const auto& detail : GetRewardsByID(groupId, now)) {
            // Entries count as the same when type and item id match; the number is ignored and the
            // first one stays. If the first group offers 5 of an item and the second 10 of it, the
            // result shows 5, so the order of groupIds matters.
            const bool known = std::any_of(rewards.begin(), rewards.end(), [&](const auto& other) {
                return other->Type == detail->Type && other->ItemID == detail->ItemID;
            });
            if (detail->Type != ItemType::NoneItem && !known) rewards.push_back(detail);
        }
    }
    return rewards;
}

std::vector<QuestRewardDetailPtr> Quest::GetRewards(const std::vector<std::string>& groupIds)
{
    const auto rewards = MasterLoader::GetMaster<QuestRewardDetailCatalogue>("QRDCatalogue");
    // An empty list would look like a quest without rewards, so a catalogue that isn't loaded is
    // reported as an error.
    if (!rewards) throw InvalidOperationException("no rewards before the import");
    return rewards->GetRewards(groupIds, OrvaneDateTime::Now());
}

}
