#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/rules/mission_condition.h"
#include "service/game/call.h"

namespace service {

// Brings the player's list in line with the tables and the day: what begins comes, what has ended goes, daily and
// weekly ones start anew.
void RenewMissions(Call& call);

// Something has happened so many times. A mission that names a kind or a quest counts it only there.
void Count(Call& call, MissionCondition what, std::int64_t times = 1, std::string_view kind = {},
           std::string_view quest = {});

// The one before it was claimed. What was done until now counts for it.
void Unlock(Call& call, const std::string& id);

// Those that follow from what the player is and owns.
void JudgeMissions(Call& call);

}
