#pragma once

#include <optional>
#include <string>

#include "game/data/server/room_texts.h"
#include "game/data/user/user_character.h"
#include "game/session/property_table.h"

namespace Orvane {

// These texts come from other players' devices. One that can't be read is as good as none; it never fails who draws
// the team.
std::optional<PlayerDetail> ReadPlayerDetail(const std::string& json);
std::optional<LobbyTeamMember> ReadLobbyTeamMember(const std::string& json);
OwnedCharacter ReadCharacter(const std::string& json);  // none for a free place

}
