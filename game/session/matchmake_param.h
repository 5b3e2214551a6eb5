#pragma once

#include <string>
#include <vector>

#include "game/session/matchmake_settings.h"
#include "game/session/property_table.h"

namespace Orvane {

// What a member sets out to do, and the properties that its room and the member itself begin with.

struct MatchmakeParam {  // any room of the same quest
    std::string QuestID;
    MatchmakeLimitType HopedLimitType = MatchmakeLimitType::Four;

    PropertyTable CreateCustomProperty() const;
    std::vector<std::string> CreateLobbyPropertyKey() const;
    PropertyTable CreateMemberProperty() const;
    bool operator==(const MatchmakeParam&) const = default;
};

struct CreateSessionParam {  // a new team
    std::string TeamCode;

    PropertyTable CreateCustomProperty() const;
    std::vector<std::string> CreateLobbyPropertyKey() const;
    PropertyTable CreateMemberProperty() const;
};

struct JoinSessionParam {  // a team that there is
    std::string TeamCode;

    PropertyTable CreateMemberProperty() const;
};

}
