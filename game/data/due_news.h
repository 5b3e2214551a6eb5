#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

// What home tells once a day: it is due from the first login of the day until it has been shown, however often the
// player turns back on the way there or ends the game.
namespace Orvane {

namespace Server {
struct LoginResponse;
}

ENUM(HomeNews, LoginBonus = 1, Announcements = 2, Notices = 4)

namespace DueNews {

void Add(const Server::LoginResponse& login);
bool Has(HomeNews news);
void SetShown(HomeNews news);

}

}
