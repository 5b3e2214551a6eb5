#pragma once

#include <optional>
#include <string>

#include "engine/core/date_time.h"
#include "engine/rx/stream.h"
#include "game/data/models/quest.h"

namespace Orvane {

namespace Models {
struct Enemy;
struct GameEvent;
}

// What the menus know of quests: which are open to the player, which he has cleared, how hard they are and how long
// they last.
namespace QuestHelper {

bool IsQuestUnlocked(const Models::Quest& quest);
bool IsQuestClear(const std::string& questID);   // ever
bool IsQuestReOpen(const Models::Quest& quest);  // only before its present period
bool IsClearQuest(const Models::Quest& quest);   // in its present period
bool QuestIsInTimeAndNotTutotail(const Models::Quest& quest, DateTime now);
bool IsOfEvent(const Models::Quest& quest, const Models::GameEvent& event);
// The enemies at the end of its stage's boss sections, in course order.
std::vector<std::shared_ptr<const Models::Enemy>> BossesOf(const Models::Quest& quest);

Stream<bool> MayStart();  // in a team only the host may, and nobody where home can't be left

// For playing alone, with its stage and its event.
void SelectQuest(const Models::QuestPtr& quest);

// Keeps the selected quest while it is open; else chooses the foremost that is open and unlocked, and remembers it on
// the device. Without one it fails.
Stream<Unit> SelectNewQuest();

// The nearest unlocked quest on the way back from one that is locked: along the quests that must be cleared before, or
// down the priorities.
Models::QuestPtr FindUnlockedQuest(const Models::QuestCatalogue& master, const Models::Quest& quest);
Models::QuestPtr SelectUnlockedQuest(const Models::QuestCatalogue& master, const Models::QuestPtr& quest);
void SaveQuest(const Models::QuestCatalogue& master);  // as the list of quests that the menus know

bool IsPermanent(DateTime start, DateTime end);              // nobody counts the time that is left of it
std::string QuestRemainingTime(const Models::Quest& quest);  // "-" for a permanent one
Stream<DateTime> GetQuestEndTime(const Models::Quest& quest);
std::optional<std::string> IsInEventRemainingTime(const Models::GameEvent& event);  // the time left to play it

// Difficulties are drawn as one to five skulls in ever new colours.
constexpr int SkullColor(int difficulty) { return (difficulty - 1) / Models::Quest::Max_Difficulty; }
constexpr int SkullCount(int difficulty) { return (difficulty - 1) % Models::Quest::Max_Difficulty + 1; }

}

}
