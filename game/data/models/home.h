#pragma once

#include "engine/core/date_time.h"
#include "game/data/master_types.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/scene_type.h"

namespace Orvane::Models {

// A picture of the home screen that leads somewhere.
struct HomeBannerData {
    std::string ID;
    std::string BackgroundAsset;
    SceneType TransitionType = SceneType::NoTransition;
    std::string SceneParameter;
    int Priority = 0;
    DateTime StartDate;
    DateTime EndDate;
};
using LoginAnnounceData = HomeBannerData;

// HBN: the banners.
struct HomeBanner : MasterObject {
    static std::shared_ptr<const HomeBanner> GetModel(const MasterTables& tables);

    ModelList<HomeBannerData> HomeBanners;
};

// LAN: what is announced at the first home screen of a day.
struct LoginAnnounce : MasterObject {
    static std::shared_ptr<const LoginAnnounce> GetModel(const MasterTables& tables);

    ModelList<LoginAnnounceData> LoginAnnounces;
};

// The reward of one day.
struct LoginBonusReward {
    std::string ID;
    ItemType RewardItemType = ItemType::NoneItem;
    MaterialItemPtr Item;  // for a character only its id; none for orbs and coins
    int ItemCount = 0;
    std::string PresentMessageID;
};

struct LoginBonusDetail {
    std::string ID;
    Models::LoginBonusType LoginBonusType = Models::LoginBonusType::None;
    std::vector<Models::LoginBonusReward> LoginBonusReward;  // day by day
    std::string BackgroundSpriteName;
    bool LoopFlag = false;  // the days start over
    int Priority = 0;
    DateTime StartDate;
    DateTime EndDate;
};

// LGB: the rewards for coming back.
struct LoginBonus : MasterObject {
    static std::shared_ptr<const LoginBonus> GetModel(const MasterTables& tables, const ItemCatalogue& items);

    ModelList<LoginBonusDetail> LoginBonuses;
};

}
