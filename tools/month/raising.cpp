#include "tools/month/raising.h"

#include <algorithm>

#include "game/data/game_config.h"
#include "game/data/item.h"
#include "game/data/server/functions.h"
#include "game/rules/limits.h"
#include "tools/month/boards.h"
#include "tools/month/heroes.h"
#include "tools/month/stonecutter.h"

namespace tools {

using namespace Orvane;

namespace {

// Whose turn it is to spend. What those before him still need is kept from him.
enum class Turn {
    Favourites,
    FavouritesHaveEaten,  // what they couldn't eat up buys them panels
    Others,
};

// What the favourites need for their next 限界突破. Once they have eaten, the gold for one that is still far off can be
// spent: by then there will be more.
Goods KeptForSteps(const Account& account, Turn turn)
{
    Goods kept;
    for (const auto& hero : Favourites(account)) {
        const auto way = WayToNextStep(account, *hero);
        const bool isFarOff = !way.empty() && hero->LV < way.front()->ConditionLv;
        for (const auto& [name, count] : PriceOfAll(account, way)) {
            if (name != Gold || turn != Turn::FavouritesHaveEaten || !isFarOff) kept[name] += count;
        }
    }
    return kept;
}

Goods WhatIsKept(const Account& account, Turn turn)
{
    if (turn == Turn::Others) {
        auto kept = PriceOfBoards(account);
        kept[Gold] = 0;  // they are raised only while there is enough of it
        return kept;
    }
    constexpr int forMeals = 20000;
    const auto isHungry = [](const auto& hero) { return hero->LV < Rules::MaxLevel(Rules::MaxEvolution); };
    auto kept = KeptForSteps(account, turn);
    if (turn == Turn::Favourites && std::ranges::any_of(Favourites(account), isHungry)) kept[Gold] += forMeals;
    return kept;
}

bool CanSpare(const Account& account, const Goods& price, const Goods& kept)
{
    return std::ranges::all_of(price, [&](const auto& part) {
        const auto& [name, count] = part;
        const auto held = account.Owned().find(name);
        return held != account.Owned().end() && held->second - count >= CountOf(kept, name);
    });
}

// What leads to the next 限界突破 of a favourite may cost whatever there is.
bool Open(Account& account, const std::string& id, const Models::PanelDetail& panel, bool isOnTheWay, Turn turn)
{
    MakeWhatLacks(account, panel, isOnTheWay ? Goods() : WhatIsKept(account, turn));
    if (!isOnTheWay && !CanSpare(account, PriceOf(account, panel), WhatIsKept(account, turn))) return false;
    return bool(account.Ask<Server::ReleasePanelResponse>("ReleasePanel", Server::ReleasePanelRequest{id, {panel.ID}}));
}

void OpenPanels(Account& account, const std::string& id, Turn turn)
{
    for (bool hasOpened = true; hasOpened;) {  // behind each panel there may be another one
        hasOpened = false;
        const auto way = WayToNextStep(account, *account.FindHero(id));
        for (const auto* panel : ClosedPanels(account, *account.FindHero(id))) {
            if (!IsWithinReach(account, *account.FindHero(id), *panel)) continue;
            const bool isOnTheWay = turn != Turn::Others && std::ranges::count(way, panel) > 0;
            hasOpened |= Open(account, id, *panel, isOnTheWay, turn);
        }
    }
}

void Feed(Account& account, const std::string& id)
{
    const auto hero = account.FindHero(id);
    if (hero->LV >= Rules::MaxLevel(hero->Evolution)) return;
    Server::StrengthenRequest meal{id, {}};
    for (const char* fruit : GameConfig::Strengthen_Item_IDs) {
        if (const int held = account.Held(fruit); held > 0) meal.ConsumeItems.push_back({fruit, held});
    }
    // As much as his gold is enough for.
    while (!meal.ConsumeItems.empty() && !account.Ask<Server::StrengthenResponse>("Strengthen", meal)) {
        for (auto& portion : meal.ConsumeItems) portion.Count /= 2;
        std::erase_if(meal.ConsumeItems, [](const auto& portion) { return portion.Count == 0; });
    }
}

// The bells for his next steps are kept.
void Burst(Account& account, const std::string& id)
{
    const auto canBurst = [&] {
        const auto hero = account.FindHero(id);
        const int bells = BellsFor(account, *hero);
        return bells > BellsForAllSteps(*hero) || bells == 0;
    };
    while (canBurst() && account.Ask<Server::BurstResponse>("Burst", Server::BurstRequest{id})) {
    }
}

void Raise(Account& account, const std::string& id, Turn turn)
{
    for (int i = 0; i < 2; ++i) {  // a board can lift the highest level
        OpenPanels(account, id, turn);
        Feed(account, id);
    }
    Burst(account, id);
}

}

void RaiseHeroes(Account& account)
{
    auto favourites = Favourites(account);
    std::ranges::stable_sort(favourites, {}, [](const auto& one) { return one->LV; });
    for (const auto& hero : favourites) Raise(account, hero->ID, Turn::Favourites);
    for (const auto& heroes : {Strongest(account), favourites}) {  // beginning with those who run
        for (const auto& hero : heroes) OpenPanels(account, hero->ID, Turn::FavouritesHaveEaten);
    }
    // Only who has more than he knows what to do with makes the others strong, too.
    constexpr int enough = 50000;
    for (const auto& hero : std::vector(account.Data().Characters)) {
        if (account.Data().Status.G > enough) Raise(account, hero->ID, Turn::Others);
    }
}

}
