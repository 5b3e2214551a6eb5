#pragma once

#include "game/data/tables/growth_board_tables.h"
#include "tools/month/account.h"

namespace tools {

// Stones and feathers are made out of smaller ones. He orders what he lacks for a panel, as long as that leaves what is
// kept.
void MakeWhatLacks(Account& account, const Orvane::Models::PanelDetail& panel, const Goods& kept);

}
