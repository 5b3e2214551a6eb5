#pragma once

#include <array>
#include <string>

#include "engine/core/color.h"
#include "engine/rx/stream.h"
#include "game/session/team_member.h"

namespace Orvane {

class SessionMember;

// Looks into the texts and tables that members of a room publish.
namespace HomeHelper {

// By the member's place in the room.
inline constexpr std::array<Color, 4> PlayerNameBadgeColor{
    Color::FromBytes(178, 35, 36), Color::FromBytes(230, 138, 45), Color::FromBytes(35, 179, 83),
    Color::FromBytes(41, 95, 204)};
inline constexpr std::array<Color, 4> TeamInformationPlayerUnitColor{
    Color::FromBytes(255, 213, 212), Color::FromBytes(241, 225, 169), Color::FromBytes(189, 214, 194),
    Color::FromBytes(184, 216, 229)};

// In the place of his own name a member reads this, for several may look alike.
inline constexpr const char* OwnName = "あなた";

// None for a free place or a text that can't be read.
OwnedCharacter GetMainCharacter(const PropertyTable& table);
OwnedCharacter GetAssist1Character(const PropertyTable& table);
OwnedCharacter GetAssist2Character(const PropertyTable& table);
std::string GetPlayerName(const PropertyTable& table);
std::string GetPlayerID(const PropertyTable& table);

// The texts of a member's party and name, whenever they change; nothing before he has written one.
Stream<PropertyTable> PartyOf(const SessionMember& member);

int GetPlayerIndex(int number);           // how many members have a lower number; 0 in no room
bool GotKey(const PropertyTable& table);  // whether it says anything of party or name

}

}
