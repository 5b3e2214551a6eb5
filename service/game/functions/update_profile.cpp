/*
 * Sets a player's two favourite characters, which must differ and both be his own.
 */
#include <algorithm>

#include "game/data/server/account.h"
#include "service/game/game_function.h"
#include "service/game/missions.h"

namespace service {

namespace {

bool Owns(const Player& player, const std::string& id)
{
    // Characters are held by pointer, so the projection fetches the ID to compare.
    return std::ranges::count(player.Characters, id, [](const auto& owned) { return owned->ID; }) > 0;
}

// The name that comes along is the one that the account service has accepted already, and stays there.
Server::UpdateProfileResponse UpdateProfile(Call& call, const Server::UpdateProfileRequest& asked)
{
    const auto &first = asked.FavoriteCharacterID, &second = asked.FavoriteCharacterID2;
    // Both are checked before either is written.
    if (first == second || !Owns(call.Caller, first) || !Owns(call.Caller, second)) throw Refusal::NotPossible;
    call.Caller.Status.FavoriteCharacterID = first;
    call.Caller.Status.FavoriteCharacterID2 = second;
    // Counts for the mission even if the favourites are the same as before.
    Count(call, MissionCondition::UpdateProfile);
    return WithParts<Server::UpdateProfileResponse>(call);
}

const GameFunction updateProfile("/api/UpdateProfile", UpdateProfile);

}

}
