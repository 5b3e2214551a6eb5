#pragma once

#include "game/player/player_controller.h"
#include "game/session/home_helper.h"

namespace Orvane {

// By which one tells the members of a team apart: on badges, rings, names, bands and numbers.
inline Color MemberColorOf(const PlayerController& player)
{
    const auto& colors = HomeHelper::PlayerNameBadgeColor;
    return colors[static_cast<std::size_t>(player.MemberIndex()) % colors.size()];
}

}
