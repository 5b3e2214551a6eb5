#pragma once

#include "tools/month/account.h"

// What somebody gets between his runs.
namespace tools {

void TakeWhatWaits(Account& account);  // gifts, and the rewards of missions and passes
void Draw(Account& account);           // with all tickets and orbs
void Exchange(Account& account);       // in the shops, for anything but money

}
