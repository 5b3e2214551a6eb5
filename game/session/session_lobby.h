#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/messages.h"
#include "engine/rx/subject.h"
#include "game/session/player_information.h"

namespace Orvane {

// A team's room as the lobby lists it, with its members' parties.
struct RoomInformation {
    using PlayerInformation = IPlayerInformation;
    struct TeamInformation {
        std::array<PlayerInformation, 4> PlayerInformations;  // by their places in the room
        int TotalCP() const;
    };

    explicit RoomInformation(const engine::net::ListedRoom& room);

    std::string Version;
    std::string QuestID;   // empty until the host has chosen one
    std::string RoomName;  // the team code
    TeamInformation Team;
    bool IsMatchVersion = false;
};

// The rooms of open teams, as long as the device is in their lobby.
class SessionLobby {
public:
    const Stream<std::vector<RoomInformation>>& OnUpdated() const { return _updated; }

    void UpdateRoomList(const std::vector<engine::net::ListedRoom>& rooms);

private:
    Subject<std::vector<RoomInformation>> _updated;
};

using SessionLobbyPtr = std::shared_ptr<SessionLobby>;

}
