/*
 * Books a finished run: Record updates the counts and the player's record of the quest, Reward
 * draws what he has earned and gives it to him. Both take the facts from the same RunReport and
 * change the caller's data. Reward first fills the result list by list and hands the items over at
 * the end, so that what is shown and what is given are the same. The time of the previous clear
 * comes from the report, since Record puts this run's time into the record.
 */
#include "service/game/quest_rewards.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/tables/growth_tables.h"
#include "game/rules/levels.h"
#include "service/game/chance.h"
#include "service/game/items.h"
#include "service/game/missions.h"
#include "service/game/team_bonus.h"

namespace service {

namespace {

using MissionRow = Models::QuestMissionCatalogue::MasterData;

void Append(std::vector<AnyItem>& items, std::vector<AnyItem> more)
{
    items.insert(items.end(), more.begin(), more.end());
}

bool IsMet(Call& call, const MissionRow& mission, const RunReport& run)
{
    const auto& told = run.Told;
    const int count = mission.ClearConditionCount;
    switch (mission.ConditionType) {
        case MissionCondition::ClearQuest:
            return true;
        case MissionCondition::ClearInTeam:
            return told.TeamMemberCount > 0;
        case MissionCondition::DefeatEnemies:
            return told.OutEnemyCount >= count;
        case MissionCondition::DefeatBosses: {
            const auto bosses = BossesOf(call, run.Quest);
            const auto& wanted = mission.ClearConditionParam1;
            // Without a named boss all of the quest's bosses count, otherwise those with that
            // name.
            return (Models::IsNone(wanted) ? bosses.size() : std::ranges::count(bosses, wanted)) >=
                   static_cast<std::size_t>(count);
        }
        case MissionCondition::ClearWithinSeconds:
            // ClearTime is what was left of the limit, in hundredths of a second, so the
            // difference is the time used. With a count of 60, up to 6000 hundredths will do.
            return timeLimit - told.ClearTime <= count * 100;
        case MissionCondition::NoDamage:
            return told.IsNoDamage;
        case MissionCondition::GimmickHits:
            // Here the count is an upper bound, unlike in most other cases.
            return told.GimmickConflictCount <= count;
        case MissionCondition::BreakShields:
            return told.BreakShieldCount >= count;
        case MissionCondition::DamageAtOnce:
            return told.MaxDamage >= count;
        case MissionCondition::RemainingHP:
            // Multiplied on both sides rather than divided, so that no fraction is lost, and in 64
            // bits, as the products may exceed an int. 300 of 1000 HP just meet a count of 30:
            // both sides are 30000.
            return std::int64_t{told.ResidualTeamHP} * 100 >= std::int64_t{told.MaxTeamHP} * count;
        case MissionCondition::Challenges:
            return told.RunBonuses[6] >= count;
        case MissionCondition::CollectCoins:
            return told.RunBonuses[mission.ClearConditionParam1 == "RedCoin" ? 1 : 0] >= count;
        default:
            // A condition that isn't known here is never met, so its reward isn't given by
            // mistake.
            return false;
    }
}

std::vector<AnyItem> ClaimMissions(Call& call, const RunReport& run)
{
    std::vector<AnyItem> rewards;
    // This makes the quest's record if there is none yet.
    auto& states = call.Caller.Quest.QuestRecords[run.Quest.ID].QuestMissions;
    for (const auto& id : Split(run.Quest.QuestMissionIDs, ",", true)) {
        const auto* mission = call.Table<Models::QuestMissionCatalogue>().GetMaster(id);
        if (!mission || !IsMet(call, *mission, run)) continue;
        auto known = std::ranges::find(states, id, &UserQuestMission::ID);
        if (known == states.end()) known = states.insert(known, {id, MissionState::NotClear});
        // What is past NotClear has had its turn, so a mission pays once however often it is met.
        if (known->Status != MissionState::NotClear) continue;
        // Set before the reward is made, so that a mission whose reward gives no item is done with
        // as well.
        known->Status = MissionState::Claimed;
        if (auto item = MakeItem(mission->RewardType, mission->RewardID, mission->RewardCount)) {
            rewards.push_back(std::move(item));
        }
    }
    return rewards;
}

// The first time that the quest is cleared, and again when it has come back since.
std::vector<AnyItem> DrawFirstTimeRewards(Call& call, const RunReport& run, DateTime lastCleared)
{
    // MinValue stands for a quest that was never cleared.
    if (lastCleared == DateTime::MinValue) return DrawRewards(call, run.Quest.FirstTimeRewardID);
    const auto isBefore = [lastCleared](const std::string& date) {
        DateTime start;
        // A start that can't be read doesn't count as a return. Cleared on the 10th and started
        // anew on the 15th, the quest gives the second reward; after a clear on the 16th it
        // doesn't, until there is a later start.
        return DateTime::TryParse(date, start) && lastCleared < start;
    };
    const bool hasReopened = isBefore(run.Quest.StartDate) || (run.Event && isBefore(run.Event->StartDate));
    return hasReopened ? DrawRewards(call, run.Quest.ReOpenFirstTimeRewardID) : std::vector<AnyItem>{};
}

std::vector<AnyItem> DrawNormalRewards(Call& call, const RunReport& run)
{
    std::vector<AnyItem> rewards;
    for (const auto& drop : run.Told.EnemyDrops) rewards.push_back(drop.DropItem);
    Append(rewards, DrawRewards(call, run.Quest.DropRewardID));
    Append(rewards, DrawRewards(call, run.Quest.TreasureBoxRewardID));
    // One draw for each challenge in the report, so several may bring different items.
    for (int i = 0; i < run.Told.RunBonuses[6]; ++i) Append(rewards, DrawRewards(call, run.Quest.ChallengeRewardID));
    return Gathered(rewards);
}

void GainExperience(Call& call, const std::string& experience)
{
    int gained = 0;
    TryParseNumber(experience, gained);
    auto& status = call.Caller.Status;
    // Text that is no number adds nothing, and a negative one doesn't take experience away.
    status.EXP += std::max(gained, 0);
    // The level is worked out from the total, not step by step, so one run may raise it by
    // several.
    status.LV = Rules::PlayerLevel(call.Table<Models::GrowthPlayerGroupCatalogue>().GrowthPlayerGroups, status.EXP);
}

}

void Record(Call& call, const RunReport& run)
{
    const auto& told = run.Told;
    // Defeated enemies count for a failed run too; everything below needs a cleared one.
    Count(call, MissionCondition::DefeatEnemies, told.OutEnemyCount);
    if (!run.IsCleared()) return;

    const auto& id = run.Quest.ID;
    const auto kind = Name(run.Quest.QuestType);
    Count(call, MissionCondition::ClearQuest, 1, kind, id);
    if (told.TeamMemberCount > 0) Count(call, MissionCondition::ClearInTeam, 1, kind, id);
    // A boss that is listed twice counts twice.
    for (const auto& boss : BossesOf(call, run.Quest)) Count(call, MissionCondition::DefeatBosses, 1, boss);

    auto& record = call.Caller.Quest.QuestRecords[id];
    // The time used, in seconds: 7450 hundredths become 74.5.
    const auto time = static_cast<float>(timeLimit - told.ClearTime) / 100;
    // The first clear sets the best time outright, since what a new record holds is no time to
    // compare with. The count goes up in either case.
    if (record.ClearCount++ == 0) {
        record.FirstSuccededTimeStamp = call.Now;
        record.BestClearTime = time;
    }
    record.BestClearTime = std::min(record.BestClearTime, time);
    record.LatestSuccededTimeStamp = call.Now;
}

void Reward(Call& call, const RunReport& run, Server::QuestResult& result)
{
    const auto& bonuses = run.Told.RunBonuses;
    Count(call, MissionCondition::CollectCoins, bonuses[0], "NormalCoin");
    Count(call, MissionCondition::CollectCoins, bonuses[1], "RedCoin");
    GainExperience(call, run.Quest.EXP);
    result.YellowCoinReward = DrawGold(call, run.Quest.YelloCoinRewardID, bonuses[0]);
    result.RedCoinReward = DrawGold(call, run.Quest.RedCoinRewardID, bonuses[1]);
    result.QuestMissionRewards = ClaimMissions(call, run);
    result.AdditionalRewards = DrawFirstTimeRewards(call, run, run.LastCleared);
    result.NormalRewards = DrawNormalRewards(call, run);
    if (const auto* bonus = TeamBonusOf(call, run)) {
        // The bonus is a number of separate draws, not a factor on one draw.
        for (int i = 0; i < bonus->DropBonus; ++i)
            Append(result.MultiBonusRewards, DrawRewards(call, bonus->DropRewardID));
        result.MultiBonusRewards = Gathered(result.MultiBonusRewards);
    }

    // The result lists the two kinds of coins apart, but they are given as one sum.
    Give(call, MakeItem(ItemType::G, "", result.YellowCoinReward + result.RedCoinReward));
    for (const auto* items :
         {&result.QuestMissionRewards, &result.AdditionalRewards, &result.NormalRewards, &result.MultiBonusRewards}) {
        Give(call, *items);
    }
}

}
