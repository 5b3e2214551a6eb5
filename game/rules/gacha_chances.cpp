#include "game/rules/gacha_chances.h"

#include <algorithm>
#include <map>

#include "game/data/master_tables.h"
#include "game/rules/draw.h"

namespace Orvane::Rules {

GachaChances ChancesOf(const Models::GachaCatalogue::MasterData& gacha, Rarity lowest, const MasterTables& tables)
{
    GachaChances chances;
    const auto add = [&](const std::string& table, Rarity rarity) {
        if (rarity < lowest) return;
        for (const auto& entry : tables.Get<Models::GachaTableCatalogue>().GachaTables.All(table)) {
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

int DrawVaried(engine::RandomSource& random, const GachaChances& chances, const std::vector<std::string>& drawn)
{
    constexpr int most = 2;
    const auto& all = chances.Characters;
    const auto timesOf = [&](std::size_t i) { return static_cast<int>(std::ranges::count(drawn, all[i].ID)); };
    std::map<Rarity, int> fewest;
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (chances.Weights[i] == 0) continue;
        int& times = fewest.try_emplace(all[i].Rarity, most).first->second;
        times = std::min(times, timesOf(i));
    }
    const auto drawAmong = [&](const auto& canCome) {
        auto weights = chances.Weights;
        for (std::size_t i = 0; i < all.size(); ++i) {
            if (!canCome(i)) weights[i] = 0;
        }
        return Draw(random, weights);
    };
    const int one = drawAmong([&](std::size_t i) { return fewest[all[i].Rarity] < most; });
    if (one < 0) return one;
    const auto rarity = all[static_cast<std::size_t>(one)].Rarity;
    return drawAmong([&](std::size_t i) { return all[i].Rarity == rarity && timesOf(i) == fewest[rarity]; });
}

}
