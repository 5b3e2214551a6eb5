/*
 * Works out which growth panels of a hero are still closed, which of them lead to his next
 * evolution, and what panels cost. ClosedPanels is the base of both the way and the price of whole
 * boards. The lists point to panels in the account's tables, so they must not outlive the Account.
 */
#include "tools/month/boards.h"

#include <algorithm>

#include "tools/month/heroes.h"

namespace tools {

using namespace Orvane;
using Models::PanelDetail;

Panels ClosedPanels(const Account& account, const UserCharacter& hero)
{
    const auto& boards = account.Table<Models::CharacterGrowthBoardCatalogue>().CharacterGrowthBoards;
    Panels closed;
    for (const auto& panel : boards.All<&PanelDetail::CharacterID>(hero.ID)) {
        if (!std::ranges::count(hero.ReleasedPanelIDs, panel.ID)) closed.push_back(&panel);
    }
    return closed;
}

// Each panel names the one before it, so the way is found from its end.
Panels WayToNextStep(const Account& account, const UserCharacter& hero)
{
    const auto closed = ClosedPanels(account, hero);
    Panels way;
    // Stops at a panel whose predecessor is no longer closed. If 2 is open and 5 is the evolution,
    // the way is 5, 4, 3, so the back of the list is opened first. It is empty if no evolution is
    // closed.
    for (auto next = std::ranges::find(closed, Models::PanelType::Evolution, &PanelDetail::PanelType);
         next != closed.end(); next = std::ranges::find(closed, way.back()->PrePanelID, &PanelDetail::ID)) {
        way.push_back(*next);
    }
    return way;
}

bool IsWithinReach(const Account& account, const UserCharacter& hero, const PanelDetail& panel)
{
    // Materials aren't looked at here; PriceOf tells those.
    return hero.LV >= panel.ConditionLv && account.Data().Status.G >= panel.ConditionCoin &&
           std::ranges::count(hero.ReleasedPanelIDs, panel.PrePanelID) > 0;
}

Goods PriceOf(const Account& account, const PanelDetail& panel) { return PriceOfAll(account, {&panel}); }

Goods PriceOfAll(const Account& account, const Panels& panels)
{
    Goods price;
    for (const auto* panel : panels) {
        price[Gold] += panel->ConditionCoin;
        const auto* condition =
            account.Table<Models::CharacterGrowthBoardMaterial>().GetCondition(panel->ConditionMaterialsID);
        // Without such a row the panel still costs its gold.
        if (!condition) continue;
        for (const auto& [id, count] : condition->GetMaterials()) price[account.NameOf(id)] += count;
    }
    return price;
}

Goods PriceOfBoards(const Account& account)
{
    Panels panels;
    for (const auto& hero : Favourites(account))
        std::ranges::copy(ClosedPanels(account, *hero), std::back_inserter(panels));
    return PriceOfAll(account, panels);
}

}
