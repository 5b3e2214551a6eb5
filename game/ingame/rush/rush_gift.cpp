/*
 * Lists Times and Call as the fields of RushGift.
 */
#include "game/ingame/rush/rush_gift.h"

namespace Orvane {

FIELDS(RushGift, Times, Call)

}
