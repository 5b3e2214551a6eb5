/*
 * Reads members' JSON texts into details, teams and characters. An empty or unreadable text gives
 * an empty result instead of an exception, so callers must test it.
 */
#include "game/coop/team_member.h"

#include "engine/core/json.h"
#include "engine/core/log.h"

namespace Orvane {

FIELDS(PlayerDetail, Name, ID)
FIELDS(LobbyTeamMember, Character1, Character2, Character3, PlayerName)

namespace {

template<class T> std::optional<T> ReadForeign(const std::string& json)
{
    // Returns before parsing, so an empty text leaves no warning in the log.
    if (json.empty()) return {};
    try {
        return FromJson<T>(json, "text of a member");
    } catch (const Exception& error) {
        LogWarning("a member's text can't be read: " + error.Message());
        return {};
    }
}

}

std::optional<PlayerDetail> ReadPlayerDetail(const std::string& json) { return ReadForeign<PlayerDetail>(json); }
std::optional<LobbyTeamMember> ReadLobbyTeamMember(const std::string& json)
{
    return ReadForeign<LobbyTeamMember>(json);
}

OwnedCharacter ReadCharacter(const std::string& json)
{
    const auto character = ReadForeign<UserCharacter>(json);
    // A character that can be read but has no ID counts as none.
    return character && !character->ID.empty() ? std::make_shared<const UserCharacter>(*character) : nullptr;
}

}
