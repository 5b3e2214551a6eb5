/*
 * Takes a snapshot of the local player's name, ID and current party, and turns it into member
 * properties whose values are texts, in JSON where there is something to tell.
 */
#include "game/session/own_player.h"

#include "engine/core/json.h"
#include "game/session/session_member.h"
#include "game/state/gv.h"

namespace Orvane {

OwnPlayer OwnPlayer::Now()
{
    const auto& state = gv::Instance();
    OwnPlayer player{.Name = state.CurrentUser.Name(), .UserID = state.CurrentUser.UserID()};
    // Without a party there is no current one to ask, so the three characters stay empty.
    if (!state.Parties.empty()) {
        const auto& party = state.CurrentParty();
        player.Leader = party.LeaderCharacter();
        player.Assist1 = party.AssistCharacter01();
        player.Assist2 = party.AssistCharacter02();
    }
    return player;
}

PropertyTable OwnPlayer::Properties() const
{
    // An empty place still gets its key, so the table holds all four keys every time.
    const auto textOf = [](const OwnedCharacter& character) { return character ? ToJson(*character) : ""; };
    return {{SessionMember::Member_Property_Current_Character1, textOf(Leader)},
            {SessionMember::Member_Property_Current_Character2, textOf(Assist1)},
            {SessionMember::Member_Property_Current_Character3, textOf(Assist2)},
            {SessionMember::Member_Property_Current_Name, ToJson(PlayerDetail{Name, UserID})}};
}

}
