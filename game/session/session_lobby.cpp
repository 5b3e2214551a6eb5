/*
 * Turns the lobby's raw list of rooms into RoomInformation entries and publishes those of this
 * device's matching version. Each entry decodes the texts that CreateCustomProperty() and the
 * host's SetTeamMember() put into the room, and the CP totals add up what was decoded.
 */
#include "game/session/session_lobby.h"

#include "engine/core/log.h"
#include "game/session/session.h"
#include "game/session/session_manager.h"

namespace Orvane {

namespace {

// What a host has written for one of its members. A text that can't be read is a free place.
IPlayerInformation ReadSlot(const std::string& json, int playerNo)
{
    const auto member = ReadLobbyTeamMember(json);
    // Only the place is filled in, so HasData() is false for it.
    if (!member) return {.PlayerNo = playerNo};
    // An unreadable name leaves the name empty but keeps the characters.
    return {ReadCharacter(member->Character1), ReadCharacter(member->Character2), ReadCharacter(member->Character3),
            ReadPlayerDetail(member->PlayerName).value_or(PlayerDetail{}).Name, playerNo};
}

}

RoomInformation::RoomInformation(const engine::net::ListedRoom& room)
    : Version(TextUnder(SessionManager::Matchmaking_Key_Version, room.Properties)),
      IsMatchVersion(Version == SessionManager::Instance().MatchingVersion())
{
    // With another version the rest isn't read, and UpdateRoomList() leaves the entry out.
    if (!IsMatchVersion) {
        LogError("何故かマッチングバージョンが一致していない : " + Version);
        return;
    }
    QuestID = TextUnder(SessionManager::Matchmaking_Key_QuestID, room.Properties);
    RoomName = TextUnder(SessionManager::Matchmaking_Key_RoomName, room.Properties);
    for (int i = 0; i < Session::Max_Member_Count; ++i) {
        Team.PlayerInformations[i] = ReadSlot(TextUnder(Session::Session_Property_Team_Members[i], room.Properties), i);
    }
}

int IPlayerInformation::TotalCP() const
{
    int total = 0;
    for (const auto& character : {LeaderCharacter, Assist1Character, Assist2Character}) {
        // Free places add nothing: 100, a free place and 50 make 150.
        if (character) total += character->CP();
    }
    return total;
}

int RoomInformation::TeamInformation::TotalCP() const
{
    int total = 0;
    for (const auto& player : PlayerInformations) total += player.TotalCP();
    return total;
}

void SessionLobby::UpdateRoomList(const std::vector<engine::net::ListedRoom>& rooms)
{
    std::vector<RoomInformation> list;
    for (const auto& room : rooms) {
        RoomInformation information(room);
        if (information.IsMatchVersion) list.push_back(std::move(information));
    }
    // Goes out even when no room is left, so that listeners can clear what they showed before.
    _updated.OnNext(list);
}

}
