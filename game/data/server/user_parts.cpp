/*
 * Names the fields of UserParts, which other replies take in with BASE(UserParts).
 */
#include "game/data/server/user_parts.h"

namespace Orvane::Server {

FIELDS(UserParts, Status, Orb, TokenRecover, Materials, ScoutTickets, Tickets, Characters, Missions, Mails, Badge,
       AnyOverLimitItem)

}
