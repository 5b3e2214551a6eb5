/*
 * Names the fields of PlayerDetail and LobbyTeamMember, without their static keys.
 */
#include "game/data/server/room_texts.h"

#include "engine/core/fields.h"

namespace Orvane {

FIELDS(PlayerDetail, Name, ID)
FIELDS(LobbyTeamMember, Character1, Character2, Character3, PlayerName)

}
