/*
 * Stores the age zone a player states and locks it until the time NextMonth gives; an earlier call
 * is refused.
 */
#include "game/data/server/account.h"
#include "game/rules/game_time.h"
#include "service/game/game_function.h"

namespace service {

namespace {

Server::SetAgeZoneResponse SetAgeZone(Call& call, const Server::SetAgeZoneRequest& asked)
{
    auto& status = call.Caller.Status;
    if (call.Now < status.CanBeSettingDateTime) throw Refusal::AgeIsSet;
    // The number comes from the device and may lie outside the enum.
    if (asked.Age < AgeZone::U15 || asked.Age > AgeZone::O20) throw Refusal::NotUnderstood;
    status.Age = asked.Age;
    status.CanBeSettingDateTime = Rules::NextMonth(call.Now);
    return WithParts<Server::SetAgeZoneResponse>(call);
}

const GameFunction setAgeZone("/api/SetAgeZone", SetAgeZone);

}

}
