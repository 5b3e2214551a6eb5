#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/date_time.h"
#include "engine/core/fields.h"
#include "framework/names.h"

// What the game asks of the account service, which knows who somebody is and what the others may see of him. A request
// is posted to "/Account/api/" and the function's name. Everything but a login carries the session ticket of the last
// one in the header "x-session-ticket".
namespace Orvane::Accounts {

inline constexpr const char* TitleID = "SKYVAULT";  // of this game among those that the service may keep
inline constexpr const char* TicketHeader = "x-session-ticket";

// A request that can't be fulfilled is answered with the status 400 and this record.
ENUM(ErrorNumber, ConnectionError = 2, InvalidParams = 1000, AccountNotFound = 1001, AccountBanned = 1002,
     InvalidTitleID = 1004, InvalidRequest = 1071, NotAuthenticated = 1074, ServiceUnavailable = 1123,
     TooManyRequests = 1199)

struct Error {
    ErrorNumber Number = {};
    std::string Name;
    std::string Message;
};

// What of a profile is wanted; the rest stays empty.
struct ProfileParts {
    bool DisplayName = false;
    bool AvatarUrl = false;
    bool LastLogin = false;
};

struct PlayerProfile {
    std::string PlayerID;
    std::string DisplayName;
    std::string AvatarUrl;  // the favourite character and the leader: "CHR1008001,CHR1008001"
    DateTime LastLogin;     // UTC
};

// ---- Login. A custom id is a secret that opens the account; an account may have several.

struct LoginInformation {
    bool UserData = false;
    bool PlayerProfile = false;
    bool VirtualCurrency = false;
};

struct LoginWithCustomIDRequest {
    std::string TitleID;
    std::string CustomID;
    bool CreateAccount = false;  // if nobody has this id
    LoginInformation Information{};
};
struct LoginWithCustomIDResult {
    std::string PlayerID;
    std::string SessionTicket;
    std::vector<std::string> Rooms;  // where their servers are, "HOST:PORT"; none: on the port behind this one
    std::optional<Accounts::PlayerProfile> PlayerProfile;
    std::map<std::string, std::string> UserData;
    std::map<std::string, int> VirtualCurrency;
};

struct LinkCustomIDRequest {
    std::string CustomID;
    bool ForceLink = false;  // takes it away from another account
};
struct LinkCustomIDResult {};

struct UnlinkCustomIDRequest {
    std::string CustomID;
};
struct UnlinkCustomIDResult {};

// ---- Profile and friends

struct UpdateUserTitleDisplayNameRequest {
    std::string DisplayName;  // of 3 to 25 characters
};
struct UpdateUserTitleDisplayNameResult {
    std::string DisplayName;
};

struct UpdateAvatarUrlRequest {
    std::string AvatarUrl;
};
struct UpdateAvatarUrlResult {};

struct GetPlayerProfileRequest {
    std::string PlayerID;  // empty: the caller's own
    ProfileParts Parts{};
};
struct GetPlayerProfileResult {
    Accounts::PlayerProfile PlayerProfile;
};

struct AddFriendRequest {
    std::string FriendID;
};
struct AddFriendResult {
    bool IsNew = false;  // he wasn't one yet
};

struct Friend {
    std::string FriendID;
    PlayerProfile Profile;
};
struct GetFriendsListRequest {
    ProfileParts Parts{};
};
struct GetFriendsListResult {
    std::vector<Friend> Friends;
};

// ---- What is the same for everybody

struct GetTimeRequest {};
struct GetTimeResult {
    DateTime Time;  // UTC
};

struct GetTitleDataRequest {
    std::vector<std::string> Keys;
};
struct GetTitleDataResult {
    std::map<std::string, std::string> Data;  // the stored ones among those asked for
};

// ---- Leaderboards: each player has one value under a name, the highest comes first

struct LeaderboardEntry {
    std::string PlayerID;
    std::string DisplayName;
    int Position = 0;  // from 0
    std::int32_t Value = 0;
    std::string AvatarUrl;  // the favourite character first
};
struct GetLeaderboardRequest {
    std::string Name;
    int Start = 0;
    int Count = 0;
};
struct GetLeaderboardResult {
    std::vector<LeaderboardEntry> Leaderboard;
};

struct GetLeaderboardAroundPlayerRequest {
    std::string Name;
    std::string PlayerID;  // empty: the caller
    int Count = 0;
};
using GetLeaderboardAroundPlayerResult = GetLeaderboardResult;  // empty if the player has no value

}

// Every function of the account service by its name: `GetTime` is asked with a GetTimeRequest and answers a
// GetTimeResult.
// clang-format off
#define ACCOUNT_FUNCTIONS(X) \
    X(LoginWithCustomID) X(LinkCustomID) X(UnlinkCustomID) \
    X(UpdateUserTitleDisplayName) X(UpdateAvatarUrl) X(GetPlayerProfile) X(AddFriend) X(GetFriendsList) \
    X(GetTime) X(GetTitleData) X(GetLeaderboard) X(GetLeaderboardAroundPlayer)
// clang-format on
