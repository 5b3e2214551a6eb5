/*
 * Rolls rewards from the quest reward tables at the call's time and with the call's random source.
 * Gold is worked out from the same draw, as the summed value of the drawn items times the coins.
 */
#include "service/game/chance.h"

#include <algorithm>

#include "game/data/tables/quest_tables.h"
#include "game/rules/draw.h"
#include "service/game/items.h"
#include "service/game/period.h"

namespace service {

std::vector<AnyItem> DrawRewards(Call& call, std::string_view rewardID)
{
    std::vector<AnyItem> drawn;
    const auto* rewards = call.Table<Models::QuestRewardCatalogue>().GetMaster(rewardID);
    if (!rewards) return drawn;
    for (const auto& group : rewards->GetGroupIds()) {
        std::vector<const Models::QuestRewardDetailMasterCatalogue::MasterData*> entries;
        std::vector<int> weights;
        for (const auto& entry : call.Table<Models::QuestRewardDetailMasterCatalogue>().QuestRewardDetails.All(group)) {
            // Left out before the draw, so the weight of an entry that isn't running takes no
            // share of the chances.
            if (!IsRunning(entry.ID, entry.StartDate, entry.EndDate, call.Now)) continue;
            entries.push_back(&entry);
            weights.push_back(entry.Weight);
        }
        const int index = Rules::Draw(call.Random, weights);
        // Entries and weights are filled in step, so one index fits both; a negative one means
        // that the group gives nothing.
        if (index < 0) continue;
        const auto& entry = *entries[index];
        if (auto item = MakeItem(entry.ItemType, entry.ItemID, entry.ItemCount)) drawn.push_back(std::move(item));
    }
    return drawn;
}

int DrawGold(Call& call, std::string_view rewardID, std::int64_t coins)
{
    std::int64_t worth = 0;
    for (const auto& item : DrawRewards(call, rewardID)) worth += item->Value;
    // One draw counts for all coins: 3 coins at a worth of 500 give 1,500. The product is capped
    // at 1,000,000 while still 64 bits wide, so the cast to int can't cut it off.
    return static_cast<int>(std::min<std::int64_t>(coins * worth, 1'000'000));
}

}
