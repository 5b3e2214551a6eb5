#pragma once

#include "framework/records/record_object.h"
#include "game/data/item.h"
#include "game/data/master_types.h"
#include "game/data/scene_type.h"
#include "game/data/tables/rows.h"

namespace Orvane::Models {

// HBN: the banners of the home screen.
struct HomeBannerCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string BackgroundAsset;
        SceneType TransitionType = SceneType::NoTransition;  // where a tap leads
        std::string SceneParameter;
        int Priority = 0;
        std::string StartDate;
        std::string EndDate;
    };
    Rows<MasterData, &MasterData::ID> HomeBanners;
};

// LAN: what is announced at the first home screen of a day.
struct LoginAnnounceCatalogue : Host::RecordObject {
    using MasterData = HomeBannerCatalogue::MasterData;
    Rows<MasterData, &MasterData::ID> LoginAnnounces;
};

// LGB: rewards for coming back.
struct LoginBonusCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        LoginBonusType BonusType = LoginBonusType::None;
        std::string LoginBonusRewardID;  // LBR ids of the days with commas between
        std::string ResourceID;
        int Priority = 0;
        bool LoopFlag = false;  // the days start over
        std::string StartDate;
        std::string EndDate;
    };
    Rows<MasterData, &MasterData::ID> LoginBonuses;
};

// LBR: the reward of one day.
struct LoginBonusRewardCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string PresentMessageID;
        Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
        std::string ItemID;
        int ItemCount = 0;
    };
    Rows<MasterData, &MasterData::ID> LoginBonusRewards;

    const MasterData* GetMaster(std::string_view ID) const { return LoginBonusRewards.Find(ID); }
};

// "HomeStage": where the characters run behind the home screen. The first is the one that everybody has.
struct HomeStageData {
    std::string ID;
    std::string Name;
    std::string StageID;
    int DropItemRate = 0;  // in ten-thousandths
    int RetentionHourCoinCount = 0;
    int RetentionHourItemCount = 0;
    std::string RewardCoinTableID;
    std::string RewardItemTableID;
};
struct HomeStage : Host::RecordObject {
    Rows<HomeStageData, &HomeStageData::ID> HomeStages;
};

}
