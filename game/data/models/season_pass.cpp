/*
 * Builds the season and event passes, joining each pass row with the tier rows that carry its id.
 * A pass holds its tiers twice: Details has the rewards to show, and Tiers is what the pass rules
 * derive from the same tables. Both are filled during the same build from the same pass id.
 */
#include "game/data/models/season_pass.h"

#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/tables/pass_tables.h"

namespace Orvane::Models {

namespace {

SeasonPassDetail MakeTier(const SeasonPassDetailCatalogue::MasterData& row)
{
    SeasonPassDetail tier{row.PassPoint, row.Tier, {}};
    for (std::size_t track = 0; track < tier.Rewards.size(); ++track) {
        const auto& reward = row.Rewards[track];
        // The position in the row becomes the rank, so the row's rewards must be in the order of
        // the PassRank values, with position 0 first.
        tier.Rewards[track] = {static_cast<PassRank>(track),
                               reward.ItemType,
                               reward.ItemID,
                               reward.ItemCount,
                               reward.Boostable,
                               reward.IsPickup};
    }
    return tier;
}

// The pass type picks the prefix: image "3" gives "eventPass_bnr_3.png" for an event pass and
// "shop_banner_recommend_3.png" for a normal one. Other types have no banner.
std::string BannerName(const SeasonPassMasterCatalogue::MasterData& row)
{
    if (row.PassType == SeasonPassType::Event) return "eventPass_bnr_" + row.BannerImage + ".png";
    if (row.PassType == SeasonPassType::Normal) return "shop_banner_recommend_" + row.BannerImage + ".png";
    return "";
}

}

std::shared_ptr<const SeasonPassCatalogue> SeasonPassCatalogue::GetModel(const MasterTables& tables)
{
    const auto& tiers = tables.Get<SeasonPassDetailCatalogue>();
    const auto& rows = tables.Get<SeasonPassMasterCatalogue>().SeasonPasses;
    const auto model = std::make_shared<SeasonPassCatalogue>();
    model->MasterName = "SEPCatalogue";
    model->SeasonPasses = ShareEach<SeasonPass>("SEPCatalogue", rows, [&](const auto& row, SeasonPass& pass) {
        pass.Name = row.Name;
        pass.PassType = row.PassType;
        pass.RepeatPoint = row.RepeatPoint;
        pass.ItemType = row.ItemType;
        pass.ItemID = row.ItemID;
        pass.ItemCount = row.ItemCount;
        pass.Skipable = row.Skipable;
        pass.BoostRate = row.BoostRate;
        for (const auto& tier : tiers.GetSeasonPassDetailsBySeasonPassId(row.ID)) {
            pass.Details.push_back(MakeTier(tier));
        }
        pass.Tiers = Rules::TiersOf(row.ID, tables);
        pass.StartDate = DateTime::Parse(row.StartDate);
        pass.EndDate = DateTime::Parse(row.EndDate);
        pass.BannerName = BannerName(row);
    });
    return model;
}

}
