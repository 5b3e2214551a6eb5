#pragma once

#include "service/game/run_report.h"

namespace service {

// The player's own record of the quest, and all missions that count runs.
void Record(Call& call, const RunReport& run);

// What a cleared and paid run earns: experience, gold, items. They are given, and listed in the result.
void Reward(Call& call, const RunReport& run, Server::QuestResult& result);

}
