/*
 * Sends the parties to the server if they differ from those last saved. The edited ones lie in
 * gv's Parties, the saved ones in CurrentUser, which is replaced only after a reply.
 */
#include "game/characters/party/party_saving.h"

#include "engine/core/json.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/state/friend_invitation_helper.h"
#include "game/state/gv.h"
#include "game/state/progress.h"

namespace Orvane {

UserParty PartiesToSave()
{
    const auto& state = gv::Instance();
    UserParty parties{.Selected = state.SelectPartyIndex};
    for (const auto& party : state.Parties) parties.Groups.push_back({party.Name, party.IDs});
    return parties;
}

Stream<Unit> SaveParties()
{
    return Defer([] {
        const auto parties = PartiesToSave();
        // Compared as JSON, so names, members, order and the selected party all count.
        if (ToJson(parties) == ToJson(gv::Instance().CurrentUser.Parties)) return ReturnUnit();
        return AskServer([parties] { return ServerAPI::EditAsObservable({parties}); })
            .FlatMap([parties](const Server::EditResponse& reply) {
                auto& player = gv::Instance().CurrentUser;
                player.Parties = parties;
                if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);
                // The first member of the selected party is its leader and is passed on as the
                // main character.
                const auto& leader = parties.Groups.at(parties.Selected).CharacterIDs.at(0);
                return FriendInvitationHelper::SetMainCharacter(player.Status.FavoriteCharacterID, leader);
            });
    });
}

}
