/*
 * Lets players follow each other and look at who follows whom. The relations live in call.Players,
 * not in the caller's own data, so each function works by passing two ids, and their order decides
 * who follows whom. Two functions only read and are registered as questions; the other two change
 * the relations.
 */
#include "game/data/server/follow.h"
#include "service/game/game_function.h"
#include "service/game/missions.h"

namespace service {

namespace {

// Both limits are compared with >= before the new follow is entered, so the hundredth is still
// possible and the next is refused.
constexpr std::size_t mostFollows = 100;  // as the friend screen says
constexpr std::size_t mostFollowers = 1000;

// Read as a GetFollowAndFollowerListResponse.
struct FollowLists : Server::FromServer {
    std::vector<FollowRow> UserFollows;
    std::vector<FollowRow> UserFollowers;
};
FIELDS(FollowLists, BASE(Server::FromServer), UserFollows, UserFollowers)

FollowLists GetFollowAndFollowerList(Call& call, const Server::GetFollowAndFollowerListRequest&)
{
    FollowLists reply;
    reply.UserFollows = call.Players.ListFollowedBy(call.Caller.ID);
    reply.UserFollowers = call.Players.ListFollowersOf(call.Caller.ID);
    return reply;
}

Server::GetFollowResponse GetFollow(Call& call, const Server::GetFollowRequest& asked)
{
    const auto& own = call.Caller.ID;
    Server::GetFollowResponse reply;
    auto shown = call.Players.Show(asked.Follow);
    if (!shown) throw Refusal::UnknownPlayer;
    reply.UserFollow = std::move(*shown);
    reply.UserFollow.UserFollow = {own, asked.Follow};
    // The ids are swapped on purpose: this asks whether the other player follows the caller.
    reply.IsFollower = call.Players.IsFollowing(asked.Follow, own);
    return reply;
}

Server::FollowResponse Follow(Call& call, const Server::FollowRequest& asked)
{
    const auto& own = call.Caller.ID;
    if (!call.Players.Show(asked.Follow)) throw Refusal::UnknownPlayer;
    if (asked.Follow == own) throw Refusal::NotPossible;
    if (call.Players.CountFollowedBy(own) >= mostFollows) throw Refusal::TooManyFollows;
    if (call.Players.CountFollowersOf(asked.Follow) >= mostFollowers) throw Refusal::TooManyFollowers;
    // Follow returns false if the relation exists already, and the throw keeps that from counting
    // for the mission. Since the limits are checked first, a player with 100 follows is told of
    // the limit instead.
    if (!call.Players.Follow(own, asked.Follow, call.Now)) throw Refusal::AlreadyFollowed;
    Count(call, MissionCondition::Follow);
    return WithParts<Server::FollowResponse>(call);
}

Server::UnfollowResponse Unfollow(Call& call, const Server::UnfollowRequest& asked)
{
    call.Players.Unfollow(call.Caller.ID, asked.Follower);
    return {};
}

const GameFunction getFollowAndFollowerList("/api/GetFollowAndFollowerList", GetFollowAndFollowerList,
                                            GameFunction::Kind::Question);
const GameFunction getFollow("/api/GetFollow", GetFollow, GameFunction::Kind::Question);
const GameFunction follow("/api/Follow", Follow);
const GameFunction unfollow("/api/Unfollow", Unfollow);

}

}
