#pragma once

#include <string>

// What members of a room write for each other to read, as texts in its properties.
namespace Orvane {

// Who somebody is, as each member writes it under "name".
struct PlayerDetail {
    static constexpr const char* Key = "name";

    std::string Name;
    std::string ID;
    bool operator==(const PlayerDetail&) const = default;
};

// What the lobby's list shows of a member: the texts that the member has written, each as it stands.
struct LobbyTeamMember {
    static constexpr const char* Keys[] = {"TeamMember_1", "TeamMember_2", "TeamMember_3", "TeamMember_4"};

    std::string Character1;
    std::string Character2;
    std::string Character3;
    std::string PlayerName;
};

// A grown character's text has 1.2 KB, and three of them in quotes 5. More is no sound text, and would leave the others
// no room in the list of teams.
constexpr std::size_t longestMemberText = 6 * 1024;

}
