#pragma once

#include <memory>
#include <vector>

#include "game/data/models/home.h"

// What the home screen has to tell at this moment, the first first. A row that would end before it begins is left out
// and logged.
namespace Orvane {

using HomeBannerPtr = std::shared_ptr<const Models::HomeBannerData>;
using LoginAnnouncePtr = std::shared_ptr<const Models::LoginAnnounceData>;

std::vector<HomeBannerPtr> CurrentBanners();
std::vector<LoginAnnouncePtr> DueAnnouncements();  // without those that the player has hidden

std::string PictureOf(const Models::HomeBannerData& banner);

}
