#include "game/rules/gacha_chances.h"

#include "game/data/master_tables.h"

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

}
