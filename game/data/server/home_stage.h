/*
 * Holds the messages of the two home stage calls, whose replies add the stage to the same set of
 * rewards.
 */
#pragma once

#include "game/data/server/user_parts.h"

// What the characters gather on the home screen.
namespace Orvane::Server {

// This is no UserParts, though several fields have the same names, so code that takes a UserParts
// can't be given it.
struct HomeStageRewards : FromServer {
    std::vector<AnyItem> RetentionItemRewards;  // for the time away
    AnyItem RetentionCoinReward;
    std::vector<AnyItem> DropItemRewards;
    AnyItem DropCoinReward;
    Part<UserStatus> Status;
    Parts<UserMaterial> Materials;
    Parts<UserMission> Missions;
    Parts<UserMail> Mails;
    Part<UserBadge> Badge;
    int RetentionCoinCount = 0;
    bool AnyOverLimitItem = false;
};

struct UpdateHomeStageRequest {
    std::string StageID;
    int DropItemCount = 0;
    int DropCoinCount = 0;
};
struct UpdateHomeStageResponse : HomeStageRewards {
    Part<UserHomeStage> HomeStageInfo;
};

struct ReceiveHomeStageRewardRequest {
    int DropItemCount = 0;
    int DropCoinCount = 0;
};
// The stage is called HomeStage here and HomeStageInfo in the other reply, so code for both has to
// know the two names.
struct ReceiveHomeStageRewardResponse : HomeStageRewards {
    Part<UserHomeStage> HomeStage;
};

}
