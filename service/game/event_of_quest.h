#pragma once

#include <string>

#include "game/data/tables/event_tables.h"
#include "game/data/tables/quest_tables.h"
#include "service/game/call.h"

namespace service {

using EventRow = Models::EventMasterCatalogue::MasterData;
using QuestRow = Models::QuestMasterCatalogue::MasterData;

// When an event's ranking stands for good: the next morning, for whoever has set out in time needs a while to arrive.
DateTime ClosingOf(const EventRow& event);

const EventRow* EventOf(Call& call, const std::string& questID, DateTime start);  // of a run; none on an everyday quest
int BonusPercent(const EventRow& event, const std::string& characterID);

}
