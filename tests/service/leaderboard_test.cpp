/*
 * Logs five players in one after another, writes scores for four of them through the account
 * service itself, and asks for the leaderboard as a device does. Places go by score and, among
 * equals, by who came first.
 */
#include <gmock/gmock.h>

#include "service/accounts/account_service.h"
#include "tests/service/device.h"

using namespace Orvane::Accounts;

TEST(Leaderboard, RanksWhatTheServicesWriteAndNotWhatDevicesClaim)
{
    const service::Trouble trouble;
    service::Database database("");
    service::AccountService accounts(database, trouble, [] { return testTime; }, {}, [](const auto&) { return true; });
    std::string ticket;
    // The ticket is captured by reference, so each request carries that of the latest login.
    const auto ask = [&](const std::string& function, const auto& asked) {
        return accounts.Answer(function, {.Headers = {{TicketHeader, ticket}}, .Body = engine::ToJson(asked)}).Body;
    };
    std::vector<std::string> players;
    for (int i = 0; i < 5; ++i) {
        const auto login = engine::FromJson<LoginWithCustomIDResult>(
            ask("LoginWithCustomID", LoginWithCustomIDRequest{TitleID, "device" + std::to_string(i), true}));
        players.push_back(login.PlayerID);
        ticket = login.SessionTicket;
        // The clock moves between players, so that equal scores get different times.
        testTime = testTime.AddSeconds(1);
        // The scores are 0, 10, 20 and 20, and the fifth player gets none and must not be listed.
        if (i < 4) accounts.SetStatistic(login.PlayerID, "bell", i == 3 ? 20 : i * 10);
    }
    const auto places = [](const std::string& body) {
        std::vector<std::string> ids;
        for (const auto& entry : engine::FromJson<GetLeaderboardResult>(body).Leaderboard)
            ids.push_back(entry.PlayerID);
        return ids;
    };
    // Who was there first stands first among equals.
    using testing::ElementsAre;
    EXPECT_THAT(places(ask("GetLeaderboard", GetLeaderboardRequest{"bell", 0, 100})),
                ElementsAre(players[2], players[3], players[1], players[0]));
    EXPECT_THAT(places(ask("GetLeaderboard", GetLeaderboardRequest{"bell", 3, 100})), ElementsAre(players[0]));

    const auto around = ask("GetLeaderboardAroundPlayer", GetLeaderboardAroundPlayerRequest{"bell", players[1], 1});
    EXPECT_THAT(places(around), ElementsAre(players[1]));
    // Positions count from 0, so 2 is the third place, behind the two with 20.
    EXPECT_EQ(engine::FromJson<GetLeaderboardResult>(around).Leaderboard[0].Position, 2);
    EXPECT_THAT(places(ask("GetLeaderboardAroundPlayer", GetLeaderboardAroundPlayerRequest{"bell", "", 1})),
                testing::IsEmpty());
}
