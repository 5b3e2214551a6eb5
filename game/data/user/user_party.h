#pragma once

#include <string>
#include <vector>

#include "framework/names.h"

namespace Orvane {

struct UserPartyGroup {
    std::string Name;
    std::vector<std::string> CharacterIDs;  // the leader first; an empty one is a free place
};

struct UserParty {
    int Selected = 0;
    std::vector<UserPartyGroup> Groups;
};

}
