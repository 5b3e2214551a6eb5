#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "game/data/user/user_follow.h"

namespace Orvane {

// Somebody whom the player follows, or who follows him.
struct FriendAPIData {
    std::string ID;
    std::vector<OwnedCharacter> AssistCharacters;  // two places, either may be free
    DateTime LastUpdateTime;
    std::string EntryQuestID;  // of the run that he is in

    const OwnedCharacter& Assist1Character() const { return AssistCharacters[0]; }
    const OwnedCharacter& Assist2Character() const { return AssistCharacters[1]; }
};

// The same with what the account service knows of him.
struct FriendNodeData {
    std::string ID;
    std::string Name;
    std::string AvatarURL;
    std::vector<OwnedCharacter> AssistCharacters;
    std::optional<DateTime> LastLoginDate;
    bool IsFollower = false;  // told by a search alone
};

// Who follows whom. Two who follow each other are friends. The lists lie in gv, from the first load on.
namespace FriendInvitationHelper {

// Where the two characters stand in a player's avatar text, "CHR1008001,CHR1073002".
inline constexpr int Favortie_Character = 0;
inline constexpr int Leader_Character = 1;

Stream<Unit> LoadFriend();

std::vector<FriendAPIData> GetFriends();
std::vector<FriendAPIData> GetFollows();    // who don't follow back
std::vector<FriendAPIData> GetFollowers();  // whom the player doesn't follow
std::vector<FriendAPIData> GetFollowAndFollowers();
std::vector<std::string> GetFollowsID();
std::vector<std::string> GetFollowersID();

Stream<FriendNodeData> GetFriendProfile(const FriendAPIData& one);  // without a name if that fails
// One after another, in their order. Called by nobody yet.
Stream<FriendNodeData> GetFriendsProfile(std::vector<FriendAPIData> friends);
Stream<FriendNodeData> SearchPlayer(std::string ID);  // none when that fails
Stream<Unit> UnFollow(std::string ID);
Stream<Unit> SetMainCharacter(const std::string& favoriteCharacter, const std::string& leaderCharacter);

}

}
