#pragma once

#include "tools/month/account.h"

namespace tools {

// His three favourites come first: they eat, open the panels of their boards and burst. The others get what that
// leaves.
void RaiseHeroes(Account& account);

}
