#include <algorithm>

#include "game/data/server/follow.h"
#include "service/game/game_function.h"
#include "service/game/missions.h"

namespace service {

namespace {

constexpr std::size_t mostFollows = 100;  // as the friend screen says
constexpr std::size_t mostFollowers = 1000;

UserFollowData Show(Call& call, const std::string& other, const std::string& follower, const std::string& followed)
{
    auto shown = call.Players.Show(other);
    if (!shown) throw Refusal::UnknownPlayer;
    shown->UserFollow = {follower, followed};
    return std::move(*shown);
}

Server::GetFollowAndFollowerListResponse GetFollowAndFollowerList(Call& call,
                                                                  const Server::GetFollowAndFollowerListRequest&)
{
    const auto& own = call.Caller.ID;
    Server::GetFollowAndFollowerListResponse reply;
    for (const auto& other : call.Players.FollowedBy(own)) reply.UserFollows.push_back(Show(call, other, own, other));
    for (const auto& other : call.Players.FollowersOf(own)) {
        reply.UserFollowers.push_back(Show(call, other, other, own));
    }
    return reply;
}

Server::GetFollowResponse GetFollow(Call& call, const Server::GetFollowRequest& asked)
{
    const auto& own = call.Caller.ID;
    Server::GetFollowResponse reply;
    reply.UserFollow = Show(call, asked.Follow, own, asked.Follow);
    reply.IsFollower = std::ranges::count(call.Players.FollowersOf(own), asked.Follow) > 0;
    return reply;
}

Server::FollowResponse Follow(Call& call, const Server::FollowRequest& asked)
{
    const auto& own = call.Caller.ID;
    if (!call.Players.Show(asked.Follow)) throw Refusal::UnknownPlayer;
    if (asked.Follow == own) throw Refusal::NotPossible;
    if (call.Players.FollowedBy(own).size() >= mostFollows) throw Refusal::TooManyFollows;
    if (call.Players.FollowersOf(asked.Follow).size() >= mostFollowers) throw Refusal::TooManyFollowers;
    if (!call.Players.Follow(own, asked.Follow, call.Now)) throw Refusal::AlreadyFollowed;
    Count(call, MissionCondition::Follow);
    return WithParts<Server::FollowResponse>(call);
}

Server::UnfollowResponse Unfollow(Call& call, const Server::UnfollowRequest& asked)
{
    call.Players.Unfollow(call.Caller.ID, asked.Follower);
    return {};
}

const GameFunction getFollowAndFollowerList("/api/GetFollowAndFollowerList", GetFollowAndFollowerList);
const GameFunction getFollow("/api/GetFollow", GetFollow);
const GameFunction follow("/api/Follow", Follow);
const GameFunction unfollow("/api/Unfollow", Unfollow);

}

}
