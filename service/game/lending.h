#pragma once

#include "service/game/call.h"

namespace service {

// Everybody lends his first favourite for the runs of others. None of who has none.
OwnedCharacter LentBy(const UserFollowData& owner);

}
