#include <algorithm>

#include "game/data/server/home_stage.h"
#include "game/data/tables/home_tables.h"
#include "service/game/chance.h"
#include "service/game/event_of_quest.h"
#include "service/game/game_function.h"
#include "service/game/items.h"
#include "service/game/missions.h"

// What the characters gather on their stroll behind the home screen: some for the time away, up to eight hours, and
// what the device has seen them pick up. It can say of that what it likes, so all its claims together are believed only
// as far as they could have picked up so much in the time.
namespace service {

namespace {

constexpr std::int64_t longestStay = 8 * 60 * 60;  // seconds

// In a good hour they find 2000 coins and six items; in the best five minutes it was 214 and two.
struct Finds {
    TimeSpan Each;
    int Most = 0;  // that a device keeps
    int Luck = 0;  // of who has just begun; later on, what others would have found is his
};
constexpr Finds coinFinds{{0, 0, 1}, 9999, 300};
constexpr Finds itemFinds{{0, 5, 0}, 99, 10};

// All claims together count, so none is cut because it follows soon after another. `paid` is the time that those before
// have used up.
std::int64_t Believe(Call& call, int told, const Finds& finds, DateTime& paid)
{
    const auto timeFor = [&](std::int64_t count) { return TimeSpan(finds.Each.Ticks() * count); };
    const auto sinceHeBegan = call.Now - call.Caller.CreationDate + timeFor(finds.Luck);
    const auto left = std::min({call.Now - paid, sinceHeBegan, timeFor(finds.Most)});
    const auto found = std::clamp<std::int64_t>(left.Ticks() / finds.Each.Ticks(), 0, told);
    paid = call.Now - left + timeFor(found);
    return found;
}

std::vector<AnyItem> DrawItems(Call& call, const std::string& table, std::int64_t times)
{
    std::vector<AnyItem> items;
    for (std::int64_t i = 0; i < times; ++i) {
        for (auto& item : DrawRewards(call, table)) {
            if (dynamic_cast<const MaterialItem*>(item.get())) items.push_back(std::move(item));  // all that is shown
        }
    }
    return Gathered(items);
}

AnyItem DrawCoins(Call& call, const std::string& table, std::int64_t coins)
{
    return MakeItem(ItemType::G, "", DrawGold(call, table, coins));
}

// What they have gathered since the last claim.
Server::HomeStageRewards Gather(Call& call, const Models::HomeStageData& stage, int dropItems, int dropCoins)
{
    const auto since = call.Caller.HomeStage.LastRewardAcquisitionTime;
    const auto away = std::max<std::int64_t>((call.Now - since).Ticks(), 0) / TimeSpan::TicksPerSecond;
    const auto stay = std::min(away, longestStay);
    const auto coins = stage.RetentionHourCoinCount * stay / 3600;
    const auto items = stage.RetentionHourItemCount * stay / 3600;
    auto& notes = call.Caller.Notes;
    const auto foundCoins = Believe(call, dropCoins, coinFinds, notes.PaidCoinFinds);
    const auto foundItems = Believe(call, dropItems, itemFinds, notes.PaidItemFinds);

    Server::HomeStageRewards rewards;
    rewards.RetentionCoinCount = static_cast<int>(coins);
    rewards.RetentionCoinReward = DrawCoins(call, stage.RewardCoinTableID, coins);
    rewards.RetentionItemRewards = DrawItems(call, stage.RewardItemTableID, items);
    rewards.DropCoinReward = DrawCoins(call, stage.RewardCoinTableID, foundCoins);
    rewards.DropItemRewards = DrawItems(call, stage.RewardItemTableID, foundItems);
    return rewards;
}

template<class Reply> Reply TakeRewards(Call& call, int dropItems, int dropCoins)
{
    if (dropItems < 0 || dropCoins < 0) throw Refusal::NotUnderstood;
    auto& home = call.Caller.HomeStage;
    Server::HomeStageRewards rewards;
    rewards.RetentionCoinReward = rewards.DropCoinReward = MakeItem(ItemType::G, "", 0);
    if (const auto* stage = call.Table<Models::HomeStage>().HomeStages.Find(home.SelectedStageID)) {
        rewards = Gather(call, *stage, dropItems, dropCoins);
        Give(call, {rewards.RetentionCoinReward, rewards.DropCoinReward});
        Give(call, rewards.RetentionItemRewards);
        Give(call, rewards.DropItemRewards);
        Count(call, MissionCondition::HomeRewards);
    }
    home.LastRewardAcquisitionTime = call.Now;

    auto reply = WithParts<Reply>(call);
    reply.RetentionItemRewards = std::move(rewards.RetentionItemRewards);
    reply.RetentionCoinReward = std::move(rewards.RetentionCoinReward);
    reply.DropItemRewards = std::move(rewards.DropItemRewards);
    reply.DropCoinReward = std::move(rewards.DropCoinReward);
    reply.RetentionCoinCount = rewards.RetentionCoinCount;
    return reply;
}

bool IsOpen(Call& call, const Models::HomeStageData& stage)
{
    for (const auto& quest : call.Table<Models::QuestMasterCatalogue>().Quests.All<&QuestRow::StageID>(stage.StageID)) {
        if (quest.QuestType == Models::QuestType::Home) return call.Caller.Status.LV >= quest.ReleaseConditionLevel;
    }
    return false;
}

Server::UpdateHomeStageResponse UpdateHomeStage(Call& call, const Server::UpdateHomeStageRequest& asked)
{
    const auto* stage = call.Table<Models::HomeStage>().HomeStages.Find(asked.StageID);
    if (!stage) throw Refusal::NotUnderstood;
    if (!IsOpen(call, *stage)) throw Refusal::NotPossible;
    auto reply = TakeRewards<Server::UpdateHomeStageResponse>(call, asked.DropItemCount, asked.DropCoinCount);
    call.Caller.HomeStage.SelectedStageID = stage->ID;
    reply.HomeStageInfo = call.Caller.HomeStage;
    return reply;
}

Server::ReceiveHomeStageRewardResponse ReceiveHomeStageReward(Call& call,
                                                              const Server::ReceiveHomeStageRewardRequest& asked)
{
    auto reply = TakeRewards<Server::ReceiveHomeStageRewardResponse>(call, asked.DropItemCount, asked.DropCoinCount);
    reply.HomeStage = call.Caller.HomeStage;
    return reply;
}

const GameFunction updateHomeStage("/api/UpdateHomeStage", UpdateHomeStage);
const GameFunction receiveHomeStageReward("/api/ReceiveHomeStageReward", ReceiveHomeStageReward);

}

}
