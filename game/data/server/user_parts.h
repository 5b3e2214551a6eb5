#pragma once

#include <optional>
#include <vector>

#include "game/data/server/envelope.h"

namespace Orvane::Server {

// Lists come whole and take the place of the former ones; a part that a reply leaves out stays as it is.
template<class T> using Part = std::optional<T>;
template<class T> using Parts = std::optional<std::vector<T>>;

// What most functions that give something may have changed.
struct UserParts {
    Part<UserStatus> Status;
    Part<UserOrb> Orb;
    Part<UserTokenRecover> TokenRecover;
    Parts<UserMaterial> Materials;
    Parts<UserScoutTicket> ScoutTickets;
    Parts<UserGachaTicket> Tickets;
    Parts<OwnedCharacter> Characters;
    Parts<UserMission> Missions;
    Parts<UserMail> Mails;
    Part<UserBadge> Badge;
    bool AnyOverLimitItem = false;  // something went over its limit and lies in the mail box
};

}
