/*
 * Works out everything that a quest screen shows from the quest's table row and the player's
 * records. Quest's constructor calls the smaller ones: conditions, bosses, missions and rewards
 * first, then the banner, which is put together from the conditions and the missions. The results
 * are copies of the state at that moment, so a screen that wants fresh locks or clears has to
 * build a new Quest. EventQuest stands apart and gathers the banner and the quests of an event.
 */
#include "game/quest/shown_quest.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/master_loader.h"
#include "game/data/models/enemy.h"
#include "game/data/models/event.h"
#include "game/data/tables/tower_tables.h"
#include "game/quest/quest_helper.h"
#include "game/state/gv.h"

namespace Orvane::Quest::Models {

namespace {

// Fire, Water and Tree form a ring in which each is weak to the next, and Tree to Fire again.
// Light and Darkness are weak to each other. Any other attribute gives Nothing.
Master::Attributes WeaknessOf(Master::Attributes attribute)
{
    using enum Master::Attributes;
    switch (attribute) {
        case Fire:
            return Water;
        case Water:
            return Tree;
        case Tree:
            return Fire;
        case Light:
            return Darkness;
        case Darkness:
            return Light;
        default:
            return Nothing;
    }
}

// The heaviest first: that is how those who make the tables say what to show.
std::vector<Reward> RewardsOf(const std::vector<std::string>& groups, Reward::Type type, bool isReceived)
{
    auto details = Master::Quest::GetRewards(groups);
    // Stable, so that equal weights keep the order of the tables: a, b and c with weights 5, 20
    // and 5 come out as b, a, c.
    std::ranges::stable_sort(details, std::ranges::greater{}, [](const auto& detail) { return detail->Weight; });
    std::vector<Reward> rewards;
    for (const auto& detail : details) {
        rewards.push_back({detail->ItemID, detail->Type, detail->Number, isReceived, type});
    }
    return rewards;
}

std::vector<bool> ClearsOf(const MissionGroup& missions)
{
    std::vector<bool> clears;
    for (const auto& mission : missions.Missions) clears.push_back(mission.IsClear());
    return clears;
}

QuestInformations InformationsOf(const Master::Quest& quest)
{
    QuestInformations informations{.NeedStamina = quest.StaminaCost, .NeedCP = quest.NeedCP};
    for (const auto& boss : QuestHelper::BossesOf(quest)) informations.Bosses.emplace_back(*boss);
    return informations;
}

}

QuestBanner QuestBanner::Create(const Master::Quest& quest, bool isUnlocked, std::vector<bool> isClears)
{
    // A record of any kind ends the newness, whether or not a mission was cleared. A locked quest
    // is never new.
    const bool isNew = isUnlocked && !gv::Instance().CurrentUser.Quest.QuestRecords.contains(quest.ID);
    return {quest.ThumbName,     QuestHelper::QuestRemainingTime(quest),
            std::move(isClears), !isUnlocked,
            quest.IsMulti,       isNew};
}

QuestBossInformation::QuestBossInformation(const Master::Enemy& enemy) : ID(enemy.ID), Name(enemy.Name)
{
    // One entry for each attribute in the sequence, repeats included: Fire, Water, Fire gives
    // Water, Tree, Water.
    for (const auto attribute : enemy.GetAttributeSequence()) WeakElements.push_back(WeaknessOf(attribute));
}

ReleaseConditions::ReleaseConditions(const Master::Quest& quest) : IsUnlocked(QuestHelper::IsQuestUnlocked(quest))
{
    // Level 0 stands for no condition on the level, as "None" does for the quest below. With both
    // conditions set the text has two lines, and with neither it stays empty.
    if (quest.ReleaseConditionLevel != 0) {
        Text += Format("プレイヤーレベルを{0}以上にする\n", quest.ReleaseConditionLevel);
    }
    if (quest.ReleaseConditionQuest == "None") return;
    // One that is over can't be named, yet the player has to know that there was something.
    const auto before = gv::Instance().GetQuestByID(quest.ReleaseConditionQuest);
    Text += "クエスト「" + (before ? before->Name : "？？？") + "」をクリアする\n";
}

RewardGroup::RewardGroup(const Master::Quest& quest)
{
    // A quest that was cleared only in a former period offers its own list of first rewards. The
    // clear asked for below is that of the present period, so they show as not yet received.
    const auto& first = QuestHelper::IsQuestReOpen(quest) ? quest.ReOpenFirstTimeRewardIds : quest.FirstTimeRewardIds;
    Rewards = RewardsOf(first, Reward::Type::First, QuestHelper::IsClearQuest(quest));
    // Drops are never marked as received, since they can come again. They are appended after the
    // first rewards, which is the order that Rewards promises.
    for (auto& drop : RewardsOf(quest.ShowingRewardIds, Reward::Type::Drop, false)) Rewards.push_back(std::move(drop));
}

std::vector<Reward> RewardGroup::Of(Reward::Type type) const
{
    std::vector<Reward> rewards;
    std::ranges::copy_if(Rewards, std::back_inserter(rewards),
                         [type](const Reward& reward) { return reward.RewardType == type; });
    return rewards;
}

MissionGroup::MissionGroup(const Master::Quest& quest)
{
    const auto& records = gv::Instance().CurrentUser.Quest.QuestRecords;
    const auto record = records.find(quest.ID);
    // A quest without a record and a mission missing from the record both count as not done. Any
    // state other than NotClear counts as done.
    const auto isDone = [&](const std::string& id) {
        if (record == records.end()) return false;
        const auto& states = record->second.QuestMissions;
        const auto state = std::ranges::find(states, id, &UserQuestMission::ID);
        return state != states.end() && state->Status != MissionState::NotClear;
    };
    for (const auto& mission : quest.QuestMissions) {
        // The flag in the reward is also the mission's clear mark: Mission::IsClear reads it, and
        // the banner takes its marks from there.
        Missions.push_back(
            {{mission.RewardID, mission.RewardType, mission.RewardCount, isDone(mission.ID), Reward::Type::Mission},
             mission.Name});
    }
}

// Members are initialized in the order of their declaration, not of this list. Banner reads
// ReleaseConditions and MissionGroup, so it has to stay declared after them. The quest must not be
// null, as it is dereferenced at once.
Quest::Quest(Master::QuestPtr quest)
    : Master(quest),
      ReleaseConditions(*quest),
      Informations(InformationsOf(*quest)),
      MissionGroup(*quest),
      RewardGroup(*quest),
      Banner(QuestBanner::Create(*quest, ReleaseConditions.IsUnlocked, ClearsOf(MissionGroup)))
{
}

EventQuest::EventQuest(const Master::GameEvent& event) : EventType(event.EventType)
{
    // Serves the two kinds of event that bring their quests along. Entries whose quest can't be
    // found are skipped, so Quests may be shorter than the event's data.
    const auto take = [this](const auto& kind) {
        EventBannerName = kind.EventBannerName;
        for (const auto& entry : kind.QuestData) {
            if (auto quest = gv::Instance().GetQuestByID(entry.QuestID)) Quests.push_back(std::move(quest));
        }
    };
    switch (event.EventType) {
        case Master::GameEventType::Challenge:
            take(event.ChallengeEvent);
            return;
        case Master::GameEventType::BossBattle:
            take(event.BossBattleEvent);
            return;
        case Master::GameEventType::TreasureHunter:
            EventBannerName = event.TreasureHunterEvent.EventBannerName;
            return;
        case Master::GameEventType::TrialTower:
            if (const auto towers = event.GetTrialTowerEvent()) EventBannerName = towers->EventBannerName();
            return;
    }
    // Each case above returns, so this is reached only by a value outside of them. A new kind of
    // event needs its own case here.
    throw InvalidOperationException("an event of no known kind");
}

}
