/*
 * Lists UserMission's fields and puts its expiry date through Rules::ToFakeJST on each call.
 */
#include "game/data/user/user_mission.h"

#include "game/rules/game_time.h"

namespace Orvane {

FIELDS(UserMission, ID, Status, Progress, ExpireDate)

DateTime UserMission::ParsedExpireDate() const { return Rules::ToFakeJST(ExpireDate); }

}
