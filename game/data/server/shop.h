#pragma once

#include "game/data/server/user_parts.h"

// What is bought, and the passes.
namespace Orvane::Server {

struct BuyRequest {
    std::string ShopID;
    std::string ItemID;
    int Count = 0;
    std::string Receipt;  // of the device's store; without one an item for money is only ordered
};
struct BuyResponse : FromServer, UserParts {
    Parts<UserTreasureHunter> TreHun;
    Parts<UserBuyCount> BuyCounts;
    Part<UserGacha> Gacha;
    Parts<UserPass> Passes;
    std::string Notice;  // why a payment has brought something else than what it was for
};

ENUM(TokenRecoverType, Orb = 0, TokenRecoverItem = 1)

struct RecoverTokenRequest {
    Server::TokenRecoverType TokenRecoverType = {};
};
struct RecoverTokenResponse : FromServer {
    Part<UserOrb> Orb;
    Part<UserStatus> Status;
    Part<UserTokenRecover> TokenRecover;
};

struct ReceivePassRewardRequest {
    std::string PassID;
    int Position = 0;  // the tier
};
struct ReceivePassRewardResponse : FromServer, UserParts {
    Parts<UserPass> Passes;
};

struct ReceivePassRewardAllRequest {
    std::string PassID;
};
using ReceivePassRewardAllResponse = ReceivePassRewardResponse;

struct SkipPassTierRequest {
    std::string PassID;
};
struct SkipPassTierResponse : FromServer {
    Part<UserOrb> Orb;
    Parts<UserPass> Passes;
};

}
