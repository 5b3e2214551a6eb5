#pragma once

#include <string>
#include <vector>

#include "game/data/tables/quest_tables.h"
#include "tools/month/account.h"

// Which quest somebody runs next.
namespace tools {

using QuestRow = Orvane::Models::QuestMasterCatalogue::MasterData;

bool HasWon(const Account& account, const QuestRow& quest);
bool IsStory(const QuestRow& quest);
const QuestRow* NextOfStory(const Account& account);  // none if he has won all of it

// All that he feels strong enough for, what he likes best first. Some may still be closed to him. Every second run of a
// day may bring what his heroes need.
std::vector<const QuestRow*> WhatToRun(const Account& account, int runsToday, const std::string& fedUpWith);

}
