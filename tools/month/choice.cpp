/*
 * Ranks the quests that somebody could run next. WhatToRun drops strolls, what needs more power
 * than he has and the one he is fed up with, then sorts the rest by a tuple in which earlier parts
 * outweigh later ones. HasWon decides what is new, and the quest from WhereNeedsAreMet is
 * preferred on alternate runs.
 */
#include "tools/month/choice.h"

#include <algorithm>
#include <functional>
#include <tuple>

#include "game/rules/limits.h"
#include "tools/month/heroes.h"

namespace tools {

using namespace Orvane;

namespace {

constexpr const char* FieldOfFruit = "QST3001001";
constexpr const char* ValleyOfFeathers = "QST3001002";
constexpr const char* CloudOfGold = "QST3001003";

// Gold pays for everything, feathers lead those on who can't grow any more, and fruit costs gold to eat.
std::string WhereNeedsAreMet(const Account& account)
{
    const auto isGrown = [](const auto& hero) { return hero->LV >= Rules::MaxLevel(hero->Evolution); };
    const int gold = account.Data().Status.G;
    // The order of the tests matters: 2999 gold asks for gold even if a hero is full-grown. With
    // 10000 and nobody full-grown nothing is needed.
    if (gold < 3000) return CloudOfGold;
    if (std::ranges::any_of(Favourites(account), isGrown)) return ValleyOfFeathers;
    return gold > 15000 ? FieldOfFruit : "";
}

}

bool HasWon(const Account& account, const QuestRow& quest)
{
    const auto& records = account.Data().Quest.QuestRecords;
    const auto record = records.find(quest.ID);
    return record != records.end() && record->second.ClearCount > 0;
}

bool IsStory(const QuestRow& quest) { return quest.ID.starts_with("QST1001"); }

const QuestRow* NextOfStory(const Account& account)
{
    for (const auto& quest : account.Table<Models::QuestMasterCatalogue>().Quests) {
        if (IsStory(quest) && !HasWon(account, quest)) return &quest;
    }
    return nullptr;
}

// The story comes first, then what his heroes need, then whatever else is new, then what is hardest.
std::vector<const QuestRow*> WhatToRun(const Account& account, int runsToday, const std::string& fedUpWith)
{
    const int power = Power(account);
    // Odd counts look to needs, so the day's second and fourth runs do and its first and third
    // don't.
    const auto needed = runsToday % 2 == 1 ? WhereNeedsAreMet(account) : "";
    const auto rank = [&](const QuestRow* quest) {
        const bool isNew = !HasWon(account, *quest);
        // Sorted downwards: the minus puts the easiest new quest first, 300 before 500, while
        // among those won 500 comes before 300.
        return std::tuple(isNew && IsStory(*quest), quest->ID == needed, isNew, isNew ? -quest->NeedCP : quest->NeedCP);
    };
    std::vector<const QuestRow*> quests;
    for (const auto& quest : account.Table<Models::QuestMasterCatalogue>().Quests) {
        const bool isStroll = quest.QuestType == Models::QuestType::Home;
        if (!isStroll && quest.NeedCP <= power && quest.ID != fedUpWith) quests.push_back(&quest);
    }
    std::ranges::stable_sort(quests, std::greater(), rank);
    return quests;
}

}
