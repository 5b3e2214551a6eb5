#pragma once

#include <string>
#include <vector>

#include "engine/core/date_time.h"
#include "game/data/user/user_character.h"

namespace Orvane {

struct UserFollow {
    std::string Follow;    // who follows
    std::string Follower;  // who is followed
};

struct UserFollowData {
    Orvane::UserFollow UserFollow;
    DateTime UpdateDate;  // the other player's last call
    std::string EntryQuestID;
    std::vector<OwnedCharacter> AssistCharacter;  // two; an empty place is none
};

}
