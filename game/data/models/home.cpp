/*
 * Builds the models for home banners, login announcements and login bonuses from their tables.
 * Banners and announcements have the same fields and share one fill function. A bonus is put
 * together from two tables and the finished item catalogue, so the items must be built before
 * LoginBonus::GetModel is called.
 */
#include "game/data/models/home.h"

#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/tables/home_tables.h"

namespace Orvane::Models {

namespace {

void FillBanner(const HomeBannerCatalogue::MasterData& row, HomeBannerData& banner)
{
    banner.BackgroundAsset = row.BackgroundAsset;
    banner.TransitionType = row.TransitionType;
    banner.SceneParameter = row.SceneParameter;
    banner.Priority = row.Priority;
    banner.StartDate = DateTime::Parse(row.StartDate);
    banner.EndDate = DateTime::Parse(row.EndDate);
}

LoginBonusReward MakeDay(const LoginBonusRewardCatalogue::MasterData& row, const ItemCatalogue& items)
{
    // Item starts as null and stays so for types that neither branch below handles.
    LoginBonusReward day{row.ID, row.ItemType, nullptr, row.ItemCount, row.PresentMessageID};
    if (row.ItemType == ItemType::Character) {
        // A character isn't looked up among the items. The day gets a new item object with just
        // the id set, so its name, type and asset keep their defaults.
        const auto character = std::make_shared<MaterialItemData>();
        character->ID = row.ItemID;
        day.Item = character;
    } else if (row.ItemType == ItemType::MaterialItem || row.ItemType == ItemType::GachaTicket ||
               row.ItemType == ItemType::ScoutTicket) {
        day.Item = Need(items.GetItem(row.ItemID), row.ItemID);
    }
    return day;
}

}

std::shared_ptr<const HomeBanner> HomeBanner::GetModel(const MasterTables& tables)
{
    const auto model = std::make_shared<HomeBanner>();
    model->MasterName = "HBNCatalogue";
    model->HomeBanners =
        ShareEach<HomeBannerData>("HBNCatalogue", tables.Get<HomeBannerCatalogue>().HomeBanners, FillBanner);
    return model;
}

std::shared_ptr<const LoginAnnounce> LoginAnnounce::GetModel(const MasterTables& tables)
{
    const auto model = std::make_shared<LoginAnnounce>();
    model->MasterName = "LANCatalogue";
    model->LoginAnnounces =
        ShareEach<LoginAnnounceData>("LANCatalogue", tables.Get<LoginAnnounceCatalogue>().LoginAnnounces, FillBanner);
    return model;
}

std::shared_ptr<const LoginBonus> LoginBonus::GetModel(const MasterTables& tables, const ItemCatalogue& items)
{
    const auto& rewards = tables.Get<LoginBonusRewardCatalogue>();
    const auto& rows = tables.Get<LoginBonusCatalogue>().LoginBonuses;
    const auto model = std::make_shared<LoginBonus>();
    model->MasterName = "LGBCatalogue";
    model->LoginBonuses = ShareEach<LoginBonusDetail>("LGBCatalogue", rows, [&](const auto& row, auto& bonus) {
        bonus.LoginBonusType = row.BonusType;
        // The column holds reward ids separated by commas, and their order becomes the order of
        // the days: "A,B,A" gives three days, the first and third with the same reward.
        for (const auto& id : Split(row.LoginBonusRewardID, ",")) {
            bonus.LoginBonusReward.push_back(MakeDay(Need(rewards.GetMaster(id), id), items));
        }
        // A ResourceID of "7" gives "loginBonus_bnr_7.png".
        bonus.BackgroundSpriteName = "loginBonus_bnr_" + row.ResourceID + ".png";
        bonus.LoopFlag = row.LoopFlag;
        bonus.Priority = row.Priority;
        bonus.StartDate = DateTime::Parse(row.StartDate);
        bonus.EndDate = DateTime::Parse(row.EndDate);
    });
    return model;
}

}
