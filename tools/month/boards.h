#pragma once

#include <vector>

#include "game/data/tables/growth_board_tables.h"
#include "tools/month/account.h"

// The growth boards of somebody's heroes, and what their panels ask for.
namespace tools {

using Panels = std::vector<const Orvane::Models::PanelDetail*>;

Panels ClosedPanels(const Account& account, const Orvane::UserCharacter& hero);
Panels WayToNextStep(const Account& account, const Orvane::UserCharacter& hero);  // to his 限界突破, which comes first
bool IsWithinReach(const Account& account, const Orvane::UserCharacter& hero, const Orvane::Models::PanelDetail& panel);

Goods PriceOf(const Account& account, const Orvane::Models::PanelDetail& panel);
Goods PriceOfAll(const Account& account, const Panels& panels);
Goods PriceOfBoards(const Account& account);  // of all that is still closed to those whom he raises

}
