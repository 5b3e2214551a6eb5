/*
 * Lists by name the fields of the records that the game and the account service exchange. Records
 * without fields get a list too, an empty one, so that each request and result has its
 * description. GetLeaderboardAroundPlayerResult has none of its own: it is another name for
 * GetLeaderboardResult, and a second list would describe the same type twice.
 */
#include "game/data/server/account_service.h"

namespace Orvane::Accounts {

FIELDS(Error, Number, Name, Message)
FIELDS(ProfileParts, DisplayName, AvatarUrl, LastLogin)
FIELDS(PlayerProfile, PlayerID, DisplayName, AvatarUrl, LastLogin)

FIELDS(LoginInformation, UserData, PlayerProfile, VirtualCurrency)
FIELDS(LoginWithCustomIDRequest, TitleID, CustomID, CreateAccount, Information)
FIELDS(LoginWithCustomIDResult, PlayerID, SessionTicket, Rooms, PlayerProfile, UserData, VirtualCurrency)
FIELDS(LinkCustomIDRequest, CustomID, ForceLink)
FIELDS(LinkCustomIDResult)
FIELDS(UnlinkCustomIDRequest, CustomID)
FIELDS(UnlinkCustomIDResult)

FIELDS(UpdateUserTitleDisplayNameRequest, DisplayName)
FIELDS(UpdateUserTitleDisplayNameResult, DisplayName)
FIELDS(UpdateAvatarUrlRequest, AvatarUrl)
FIELDS(UpdateAvatarUrlResult)
FIELDS(GetPlayerProfileRequest, PlayerID, Parts)
FIELDS(GetPlayerProfileResult, PlayerProfile)
FIELDS(AddFriendRequest, FriendID)
FIELDS(AddFriendResult, IsNew)
FIELDS(Friend, FriendID, Profile)
FIELDS(GetFriendsListRequest, Parts)
FIELDS(GetFriendsListResult, Friends)

FIELDS(GetTimeRequest)
FIELDS(GetTimeResult, Time)
FIELDS(GetTitleDataRequest, Keys)
FIELDS(GetTitleDataResult, Data)

FIELDS(LeaderboardEntry, PlayerID, DisplayName, Position, Value, AvatarUrl)
FIELDS(GetLeaderboardRequest, Name, Start, Count)
FIELDS(GetLeaderboardResult, Leaderboard)
FIELDS(GetLeaderboardAroundPlayerRequest, Name, PlayerID, Count)

}
