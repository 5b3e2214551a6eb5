/*
 * Holds the requests and responses for login, age zone, profile and tutorial step. Requests are
 * plain records, while responses derive from FromServer and bring back the parts of the player's
 * data that belong to the call.
 */
#pragma once

#include "game/data/server/user_parts.h"

namespace Orvane::Server {

struct BuyCountResetDateTime {
    DateTime WeeklyResetDateTime;
    DateTime MonthlyResetDateTime;
    DateTime DailyResetDateTime;
};

struct LoginRequest {
    std::string Token;  // the session ticket of the account service
};
struct LoginResponse : FromServer {
    Part<UserData> Data;
    bool IsProduction = false;
    // The type is written with its namespace because the member has the same name.
    Server::BuyCountResetDateTime BuyCountResetDateTime;
    bool IsReceivedLoginBonus = false;
};

struct SetAgeZoneRequest {
    // Starts as zero, whatever that means in AgeZone, so the caller has to set it.
    AgeZone Age = {};
};
struct SetAgeZoneResponse : FromServer {
    Part<UserStatus> Status;
};

struct UpdateProfileRequest {
    std::string FavoriteCharacterID;
    std::string FavoriteCharacterID2;
    std::string Name;
};
struct UpdateProfileResponse : FromServer {
    Part<UserStatus> Status;
    Parts<UserMission> Missions;
};

struct UpdateTutorialStepRequest {
    TutorialStep Step = {};
};
struct UpdateTutorialStepResponse : FromServer {
    Part<UserStatus> Status;
    Parts<UserMail> Mails;
    Parts<UserMission> Missions;
};

}
