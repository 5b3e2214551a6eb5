/*
 * Holds the messages by which a player follows, unfollows and asks who follows whom; missions are
 * the one part of his own data that may come along.
 */
#pragma once

#include "game/data/server/user_parts.h"
#include "game/data/user/user_follow.h"

namespace Orvane::Server {

struct FollowRequest {
    std::string Follow;  // whom to follow
};
struct FollowResponse : FromServer {
    Parts<UserMission> Missions;
};

struct UnfollowRequest {
    std::string Follower;
};
struct UnfollowResponse : FromServer {};

struct GetFollowRequest {
    std::string Follow;
};
struct GetFollowResponse : FromServer {
    UserFollowData UserFollow;
    bool IsFollower = false;
};

struct GetFollowAndFollowerListRequest {};
// Both lists are plain vectors and not Parts, so an empty one can't be told from one that was left
// out.
struct GetFollowAndFollowerListResponse : FromServer {
    std::vector<UserFollowData> UserFollows;
    std::vector<UserFollowData> UserFollowers;
};

}
