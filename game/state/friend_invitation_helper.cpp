/*
 * Sorts other players by who follows whom and fetches their profiles. LoadFriend replaces the two
 * lists in gv, and the functions that return friends or followers compare those lists afresh on
 * each call, so they show what the last load left. Profiles come from the account service, are
 * joined with the list entry of the player, and are handed to the caller without being kept here.
 */
#include "game/state/friend_invitation_helper.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/rx/sequential.h"
#include "game/quest/quest_helper.h"
#include "game/server/ask_server.h"
#include "game/server/backend_api.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"

namespace Orvane::FriendInvitationHelper {

namespace {

constexpr Accounts::ProfileParts shown{.DisplayName = true, .AvatarUrl = true, .LastLogin = true};

// In a row of FollowsData the other player stands under Follower, in a row of FollowersData under
// Follow. Swapping the two accessors would compare the wrong IDs.
const std::string& Followed(const UserFollowData& one) { return one.UserFollow.Follower; }
const std::string& Following(const UserFollowData& one) { return one.UserFollow.Follow; }

FriendAPIData Entry(const UserFollowData& one, const std::string& id)
{
    // Padded or cut to two places, since Assist1Character and Assist2Character index without a
    // check. A single character becomes that one and an empty place.
    auto characters = one.AssistCharacter;
    characters.resize(2);
    return {id, std::move(characters), one.UpdateDate, one.EntryQuestID};
}

template<class ID, class Test>
std::vector<FriendAPIData> Select(const std::vector<UserFollowData>& list, ID idOf, Test test)
{
    std::vector<FriendAPIData> selected;
    for (const auto& one : list) {
        if (test(idOf(one))) selected.push_back(Entry(one, idOf(one)));
    }
    return selected;
}

template<class ID> bool Has(const std::vector<UserFollowData>& list, ID idOf, const std::string& id)
{
    return std::ranges::count(list, id, idOf) > 0;
}

const std::vector<UserFollowData>& Follows() { return gv::Instance().FollowsData; }
const std::vector<UserFollowData>& Followers() { return gv::Instance().FollowersData; }

}

Stream<Unit> LoadFriend()
{
    return AskServer([] { return ServerAPI::GetFollowAndFollowerListAsObservable(); })
        .FlatMap([](const Server::GetFollowAndFollowerListResponse& reply) {
            // Both lists are in place before SelectNewQuest is called, and the stream then takes
            // over its result.
            auto& state = gv::Instance();
            state.FollowsData = reply.UserFollows;
            state.FollowersData = reply.UserFollowers;
            return state.SelectedQuest ? QuestHelper::SelectNewQuest() : ReturnUnit();
        });
}

// If the player follows A and B while B and C follow him, this gives B, GetFollows gives A and
// GetFollowers gives C. The entry is made from the row in FollowsData.
std::vector<FriendAPIData> GetFriends()
{
    return Select(Follows(), &Followed, [](const auto& id) { return Has(Followers(), &Following, id); });
}

std::vector<FriendAPIData> GetFollows()
{
    return Select(Follows(), &Followed, [](const auto& id) { return !Has(Followers(), &Following, id); });
}

std::vector<FriendAPIData> GetFollowers()
{
    return Select(Followers(), &Following, [](const auto& id) { return !Has(Follows(), &Followed, id); });
}

std::vector<FriendAPIData> GetFollowAndFollowers()
{
    // Everybody followed comes first, friends among them. GetFollowers then adds only those not
    // followed, so a friend isn't listed twice: A, B, C in the example above.
    auto all = Select(Follows(), &Followed, [](const auto&) { return true; });
    for (auto& one : GetFollowers()) all.push_back(std::move(one));
    return all;
}

// Friends are included here, unlike in GetFollows.
std::vector<std::string> GetFollowsID()
{
    std::vector<std::string> ids;
    for (const auto& one : Follows()) ids.push_back(Followed(one));
    return ids;
}

std::vector<std::string> GetFollowersID()
{
    std::vector<std::string> ids;
    for (const auto& one : Followers()) ids.push_back(Following(one));
    return ids;
}

// Each is asked for by himself, so that one whom the service doesn't know hides nobody else.
Stream<FriendNodeData> GetFriendProfile(const FriendAPIData& one)
{
    FriendNodeData node{.ID = one.ID, .AssistCharacters = one.AssistCharacters, .LastLoginDate = one.LastUpdateTime};
    return BackendAPI::GetPlayerProfile({one.ID, shown})
        .Map([node](const auto& found) {
            // The captured node is const inside this lambda, so name and avatar go into a copy.
            auto named = node;
            named.Name = found.PlayerProfile.DisplayName;
            named.AvatarURL = found.PlayerProfile.AvatarUrl;
            return named;
        })
        .CatchAll([node](const std::exception_ptr& error) {
            // A failed lookup is logged and replaced by the node as the friend list knew it, so a
            // sequence of profiles goes on with the next player.
            LogError("profile of " + node.ID, error);
            return std::optional(Return(node));
        });
}

Stream<FriendNodeData> GetFriendsProfile(std::vector<FriendAPIData> friends)
{
    return OrvaneLoading::OrvaneWaitForCompleted(
        [friends = std::move(friends)] { return FromList(friends).SequentialFlatten(&GetFriendProfile); });
}

Stream<FriendNodeData> SearchPlayer(std::string ID)
{
    return AskServer([ID] { return ServerAPI::GetFollowAsObservable({.Follow = ID}); })
        .FlatMap([ID](const Server::GetFollowResponse& reply) {
            // The profile is asked for once the follow reply has come. That reply is carried
            // along, because the characters, the date and IsFollower are taken from it.
            return AskServer([ID] { return BackendAPI::GetPlayerProfile({ID, shown}); })
                .Map([ID, reply](const auto& found) {
                    const auto entry = Entry(reply.UserFollow, ID);
                    // Filled by position, so the values must keep the order of the fields in
                    // FriendNodeData.
                    return FriendNodeData{ID,
                                          found.PlayerProfile.DisplayName,
                                          found.PlayerProfile.AvatarUrl,
                                          entry.AssistCharacters,
                                          entry.LastUpdateTime,
                                          reply.IsFollower};
                });
        });
}

// The lists in gv stay as they are, so this player remains in them until they are loaded again.
Stream<Unit> UnFollow(std::string ID) { return ServerAPI::UnfollowAsObservable({.Follower = ID}).ToUnit(); }

Stream<Unit> SetMainCharacter(const std::string& favoriteCharacter, const std::string& leaderCharacter)
{
    // The favourite goes first to match Favortie_Character = 0 and Leader_Character = 1. The text
    // is joined at once and owned by the closure, which therefore doesn't depend on the two
    // references.
    return AskServer(
        [both = favoriteCharacter + "," + leaderCharacter] { return BackendAPI::UpdateAvatarUrl({both}); });
}

}
