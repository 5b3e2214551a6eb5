/*
 * Lists all seven fields of UserPass in one FIELDS entry.
 */
#include "game/data/user/user_pass.h"

namespace Orvane {

FIELDS(UserPass, ID, Rank, CurrentTierPosition, ReceivedTierPosition, PassPoint, RepeatPassPoint, Boostable)

}
