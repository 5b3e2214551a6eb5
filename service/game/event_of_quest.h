#pragma once

#include <string>

#include "game/data/tables/event_tables.h"
#include "game/data/tables/quest_tables.h"
#include "service/game/call.h"

namespace service {

using EventRow = Models::EventMasterCatalogue::MasterData;
using QuestRow = Models::QuestMasterCatalogue::MasterData;

const EventRow* EventOf(Call& call, const std::string& questID, DateTime when);  // none for an everyday quest
int BonusPercent(const EventRow& event, const std::string& characterID);

}
