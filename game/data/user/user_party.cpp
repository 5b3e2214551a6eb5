/*
 * Lists the fields of a party group and of the party that holds such groups.
 */
#include "game/data/user/user_party.h"

#include "engine/core/fields.h"

namespace Orvane {

FIELDS(UserPartyGroup, CharacterIDs, Name)
FIELDS(UserParty, Selected, Groups)

}
