/*
 * Lists the fields of the follow messages; GetFollowAndFollowerListRequest has none and still gets
 * its FIELDS line, with the type alone.
 */
#include "game/data/server/follow.h"

namespace Orvane::Server {

FIELDS(FollowRequest, Follow)
FIELDS(FollowResponse, BASE(FromServer), Missions)
FIELDS(UnfollowRequest, Follower)
FIELDS(UnfollowResponse, BASE(FromServer))
FIELDS(GetFollowRequest, Follow)
FIELDS(GetFollowResponse, BASE(FromServer), UserFollow, IsFollower)
FIELDS(GetFollowAndFollowerListRequest)
FIELDS(GetFollowAndFollowerListResponse, BASE(FromServer), UserFollows, UserFollowers)

}
