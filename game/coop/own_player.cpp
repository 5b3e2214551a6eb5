/*
 * Packs the player's three characters, name and ID into member properties as JSON texts. A place
 * without a character still gets its key, with an empty text.
 */
#include "game/coop/own_player.h"

#include "engine/core/json.h"
#include "game/coop/session_member.h"

namespace Orvane {

PropertyTable OwnPlayer::Properties() const
{
    const auto textOf = [](const OwnedCharacter& character) { return character ? ToJson(*character) : ""; };
    return {{SessionMember::Member_Property_Current_Character1, textOf(Leader)},
            {SessionMember::Member_Property_Current_Character2, textOf(Assist1)},
            {SessionMember::Member_Property_Current_Character3, textOf(Assist2)},
            {SessionMember::Member_Property_Current_Name, ToJson(PlayerDetail{Name, UserID})}};
}

}
