/*
 * Flattens a gacha's rarity tables into one weighted list and draws from it with few repeats. In
 * DrawVaried the weights decide the rarity alone; the character is then drawn evenly among those
 * of that rarity met least often.
 */
#include "game/rules/gacha_chances.h"

#include <algorithm>

#include "game/data/master_tables.h"
#include "game/rules/draw.h"

namespace Orvane::Rules {

GachaChances ChancesOf(const Models::GachaCatalogue::MasterData& gacha, Rarity lowest, const MasterTables& tables)
{
    GachaChances chances;
    const auto add = [&](const std::string& table, Rarity rarity) {
        if (rarity < lowest) return;
        for (const auto& entry : tables.Get<Models::GachaTableCatalogue>().GachaTables.All(table)) {
            // Both lists grow together, as index i must mean the same entry in each.
            chances.Characters.push_back({entry.ContentID, rarity});
            chances.Weights.push_back(entry.Weight);
        }
    };
    // A table that is named for two rarities counts for the lower one.
    const auto& r = gacha.RarityRGachaTableID;
    const auto& sr = gacha.RaritySRGachaTableID;
    const auto& ssr = gacha.RaritySSRGachaTableID;
    add(r, Rarity::R);
    if (sr != r) add(sr, Rarity::SR);
    if (ssr != r && ssr != sr) add(ssr, Rarity::SSR);
    return chances;
}

int DrawVaried(engine::RandomSource& random, const GachaChances& chances, const std::vector<std::string>& drawn,
               const std::vector<std::string>& known)
{
    constexpr int most = 2;
    const auto& all = chances.Characters;
    const auto drawAmong = [&](const std::vector<int>& weights, const auto& canCome) {
        std::vector<int> left(all.size());
        for (std::size_t i = 0; i < all.size(); ++i) {
            // The others stay at weight 0, which bars them from the draw but keeps the indices in
            // step with Characters.
            if (std::ranges::count(drawn, all[i].ID) < most && canCome(i)) left[i] = weights[i];
        }
        return Draw(random, left);
    };
    const int one = drawAmong(chances.Weights, [](std::size_t) { return true; });
    // Nothing can come, for instance because each character has been drawn twice.
    if (one < 0) return one;
    const auto rarity = all[static_cast<std::size_t>(one)].Rarity;
    const std::vector<int> alike(all.size(), 1);
    // Looks for characters met 0 times, then once, and so on. With counts of 2, 1 and 1 the first
    // round finds none and the second picks between the last two. It must end, since the character
    // drawn above passes the other tests and its own count is reached in time.
    for (std::ptrdiff_t times = 0;; ++times) {
        const int next = drawAmong(alike, [&](std::size_t i) {
            const auto met = std::ranges::count(drawn, all[i].ID) + std::ranges::count(known, all[i].ID);
            return chances.Weights[i] > 0 && all[i].Rarity == rarity && met == times;
        });
        if (next >= 0) return next;
    }
}

}
