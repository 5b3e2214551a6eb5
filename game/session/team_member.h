#pragma once

#include <optional>
#include <string>

#include "game/data/user/user_character.h"
#include "game/session/property_table.h"

namespace Orvane {

// Who somebody is, as each member writes it under "name".
struct PlayerDetail {
    std::string Name;
    std::string ID;
    bool operator==(const PlayerDetail&) const = default;
};

// What the lobby's list shows of a member: the texts that the member has written, each as it stands.
struct LobbyTeamMember {
    std::string Character1;
    std::string Character2;
    std::string Character3;
    std::string PlayerName;
};

// A grown character's text has 1.2 KB, and three of them in quotes 5. More is no sound text, and would leave the others
// no room in the list of teams.
constexpr std::size_t longestMemberText = 6 * 1024;

// These texts come from other players' devices. One that can't be read is as good as none; it never fails who draws
// the team.
std::optional<PlayerDetail> ReadPlayerDetail(const std::string& json);
std::optional<LobbyTeamMember> ReadLobbyTeamMember(const std::string& json);
OwnedCharacter ReadCharacter(const std::string& json);  // none for a free place

}
