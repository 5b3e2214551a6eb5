/*
 * Picks from the master data what is on at this moment, for banners and login announcements alike.
 * Both go through OfNow, which filters by period and sorts; a master that cannot be had gives an
 * empty list.
 */
#include "game/home/current_banners.h"

#include <algorithm>

#include "engine/core/log.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/state/user_config.h"

namespace Orvane {

namespace {

// Both ends of the period count, so a row is still on at the very moment of its EndDate.
std::vector<HomeBannerPtr> OfNow(const std::vector<HomeBannerPtr>& all)
{
    const auto now = OrvaneDateTime::Now();
    std::vector<HomeBannerPtr> running;
    for (const auto& banner : all) {
        if (banner->StartDate > banner->EndDate) {
            LogWarning("The banner " + banner->ID + " would end before it begins.");
        } else if (banner->StartDate <= now && now <= banner->EndDate) {
            running.push_back(banner);
        }
    }
    // Lower Priority values come first, and the stable sort keeps rows of equal priority in the
    // order of the master.
    std::ranges::stable_sort(running, {}, &Models::HomeBannerData::Priority);
    return running;
}

}

std::vector<HomeBannerPtr> CurrentBanners()
{
    const auto master = MasterLoader::GetMaster<Models::HomeBanner>("HBNCatalogue");
    return master ? OfNow(master->HomeBanners) : std::vector<HomeBannerPtr>();
}

std::vector<LoginAnnouncePtr> DueAnnouncements()
{
    const auto master = MasterLoader::GetMaster<Models::LoginAnnounce>("LANCatalogue");
    if (!master) return {};
    auto due = OfNow(master->LoginAnnounces);
    std::erase_if(due, [](const auto& announcement) { return UserConfig::HasNonShowAnnounce(announcement->ID); });
    return due;
}

std::string PictureOf(const Models::HomeBannerData& banner) { return banner.BackgroundAsset + ".png"; }

}
