/*
 * Names the fields of a follow and its accompanying data.
 */
#include "game/data/user/user_follow.h"

#include "engine/core/fields.h"

namespace Orvane {

FIELDS(UserFollow, Follow, Follower)
FIELDS(UserFollowData, UserFollow, UpdateDate, EntryQuestID, AssistCharacter)

}
