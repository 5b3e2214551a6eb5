/*
 * Logs the player in. Missions and passes are renewed first, then the first login of a day brings
 * the login bonuses and counts for missions, and last the reply is filled and a session opened.
 * Bonuses aren't given directly but sent as mail.
 */
#include <algorithm>

#include "engine/core/text.h"
#include "game/data/server/account.h"
#include "game/data/tables/home_tables.h"
#include "game/rules/game_time.h"
#include "service/game/game_function.h"
#include "service/game/items.h"
#include "service/game/missions.h"
#include "service/game/passes.h"
#include "service/game/period.h"
#include "service/game/session.h"

namespace service {

namespace {

// Each campaign goes on by a day. One that has come to its end stands there and gives nothing more.
bool GiveLoginBonus(Call& call)
{
    bool isGiven = false;
    for (const auto& campaign : call.Table<Models::LoginBonusCatalogue>().LoginBonuses) {
        if (!IsRunning(campaign.ID, campaign.StartDate, campaign.EndDate, call.Now)) continue;
        // One reward ID for each day, separated by commas.
        const auto days = Split(campaign.LoginBonusRewardID, ",", true);
        const auto count = static_cast<std::uint32_t>(days.size());
        auto& day = call.Caller.LoginBonus.Indexes[campaign.ID];
        // Days count from 1, and count + 1 marks the end. With seven rewards the eighth login
        // makes it 8: a looping campaign goes back to 1, another stays at 8 and is passed over
        // from then on.
        if (day < count + 1) ++day;
        if (day > count && campaign.LoopFlag) day = 1;
        if (day > count) continue;

        const auto* reward = call.Table<Models::LoginBonusRewardCatalogue>().GetMaster(days[day - 1]);
        const auto item = reward ? MakeItem(reward->ItemType, reward->ItemID, reward->ItemCount) : nullptr;
        // The day has moved on already, so one without a usable reward passes without mail.
        if (!item) continue;
        SendMail(call, campaign.Name + " " + std::to_string(day) + "日目", reward->PresentMessageID, {item});
        isGiven = true;
    }
    return isGiven;
}

Server::LoginResponse Login(Call& call, const Server::LoginRequest&)
{
    auto& player = call.Caller;
    RenewMissions(call);
    RenewPasses(call);
    Server::LoginResponse reply;
    // True only if the last bonus came before today began, so further logins on the same day skip
    // this.
    if (Rules::DayStart(call.Now) > player.LoginBonus.LastReceivedDate) {
        player.LoginBonus.LastReceivedDate = call.Now;
        reply.IsReceivedLoginBonus = GiveLoginBonus(call);
        Count(call, MissionCondition::Login);
    }
    player.LastLoginDate = call.Now;
    Settle(call);

    // Filled after all the steps above, so that the device sees their results.
    reply.Data = player;
    reply.Data->MetaData = {call.Platform, OpenSession(call)};
    reply.IsProduction = true;
    // Filled by position: week, month, day.
    reply.BuyCountResetDateTime = {Rules::NextWeek(call.Now), Rules::NextMonth(call.Now), Rules::NextDay(call.Now)};
    return reply;
}

const GameFunction login("/api/Login", Login);

}

}
