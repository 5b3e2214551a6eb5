#pragma once

#include <string>

#include "service/game/call.h"

namespace service {

// What a player gets for a payment whose receipt he shows. Money can't be given back from here, so every payment ends
// well, whatever has changed since the order:
//
// - What was on offer then is his: no limit counts any more, nor whether it is still for sale.
// - What he can't be given, because he has that pass by now or its season is over, becomes orbs in a mail: as many as
//   the shop sells for the same money. The mail says why, and so does the text that comes back, empty for all else.
// - It is his, whoever shows the receipt: his account may have moved on while the payment stayed on the former device.
// - It happens once. Who shows the receipt again, since he didn't hear the answer, gets the same text and nothing more.
std::string HandIn(Call& call, const std::string& receipt);

}
