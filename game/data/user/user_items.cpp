/*
 * Names the fields of the currencies and of counted items.
 */
#include "game/data/user/user_items.h"

#include "engine/core/fields.h"

namespace Orvane {

FIELDS(UserOrb, Paid, Bonus, Free)
FIELDS(UserTokenRecover, Paid, Free)
FIELDS(UserCount, ID, Count)

}
