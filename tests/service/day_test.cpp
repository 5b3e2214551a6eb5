/*
 * Moves the clock under running services and checks what a player gets, keeps or loses by it:
 * login bonuses, missions, and the pay for the stroll at home. The services read testTime through
 * their settings, so a test sets the clock first and then lets the device ask. The game's clock is
 * nine hours ahead of UTC, and its day changes at four in the morning.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "game/data/server/follow.h"
#include "game/data/server/home_stage.h"
#include "game/data/server/shop.h"
#include "tests/service/device.h"

// What time does to a player.

using namespace Orvane;

namespace {

// TestSettings puts testTime back to noon of 1 May 2024 while the fixture is built, so a test
// doesn't inherit the clock of the one before.
struct Days : testing::Test {
    service::Services services{TestSettings()};
    Device device{services};

    static const UserMission& Mission(const std::vector<UserMission>& missions, const char* id)
    {
        return *std::ranges::find(missions, id, &UserMission::ID);
    }
    // GoTo(5, 2, 4, 0) leaves 19:00 of 1 May in testTime, which is UTC.
    static void GoTo(int month, int day, int hour, int minute)  // as the game's clock shows it
    {
        testTime = DateTime(2024, month, day, hour, minute, 0, DateTimeKind::Utc).AddHours(-9);
    }
};

}

TEST_F(Days, BeginAtFourAndBringABonusEach)
{
    device.Start("device");
    const auto login = [&] { return device.LogIn(); };
    const auto day = [](const Server::LoginResponse& reply, const char* id) {
        return reply.Data->LoginBonus.Indexes.at(id);
    };

    // A minute before four still belongs to 1 May, whose bonus the start has brought already.
    GoTo(5, 2, 3, 59);
    EXPECT_FALSE(login().IsReceivedLoginBonus);
    GoTo(5, 2, 4, 0);
    auto reply = login();
    EXPECT_TRUE(reply.IsReceivedLoginBonus);
    EXPECT_EQ(day(reply, "LGB0001"), 2u);
    EXPECT_EQ(reply.Data->Mails.size(), 4u);
    EXPECT_FALSE(login().IsReceivedLoginBonus);

    // Both campaigns have seven days; one starts over, the other has nothing more to give.
    for (int i = 3; i <= 9; ++i) {
        GoTo(5, i, 12, 0);
        reply = login();
    }
    // Nine days have been counted. LGB0001 stands past its seventh and sent seven mails; LGB0002
    // began again, is at its second and sent nine. That makes sixteen.
    EXPECT_EQ(day(reply, "LGB0001"), 8u);
    EXPECT_EQ(day(reply, "LGB0002"), 2u);
    EXPECT_EQ(reply.Data->Mails.size(), 2u * 7 + 2);

    GoTo(6, 1, 4, 1);  // the mails of the first two days have lain there for thirty, and go a day later
    EXPECT_EQ(login().Data->Mails.size(), 2u * 7 + 2 + 1);
    GoTo(6, 2, 4, 1);
    // The repeating campaign added one on 1 June and one on 2 June, while the four of 1 and 2 May
    // are gone.
    EXPECT_EQ(login().Data->Mails.size(), 2u * 7 + 2 + 2 - 4);
}

TEST_F(Days, GoOnAfterAStartWithTheClockAYearAhead)
{
    const auto mails = device.Start("device").Data->Mails.size();
    testTime = testTime.AddDays(365);
    device.LogIn();
    Device younger{services};
    younger.Start("younger device");

    GoTo(5, 2, 12, 0);
    // One player started before the leap and one during it. Both carry dates from 2025 and still
    // have to get today's bonus.
    for (auto* one : {&device, &younger}) {
        const auto reply = one->LogIn();
        EXPECT_TRUE(reply.IsReceivedLoginBonus);
        EXPECT_GT(reply.Data->Mails.size(), mails);
        EXPECT_LE(reply.Data->Status.TokenRecoverTime, DateTime(2024, 5, 2, 12, 0, 0));
    }
    EXPECT_FALSE(device.LogIn().IsReceivedLoginBonus);
}

TEST_F(Days, TakeNothingAwayForAClockThatWasWrongOnce)
{
    device.Start("device");
    testTime = DateTime(2030, 1, 1, 3, 0, 0, DateTimeKind::Utc);
    device.Call<Server::SetAgeZoneResponse>("SetAgeZone", Server::SetAgeZoneRequest{AgeZone::O20});
    Device younger{services};
    younger.Start("younger device");
    testTime = DateTime(1999, 1, 1, 3, 0, 0, DateTimeKind::Utc);
    device.LogIn();
    EXPECT_EQ(device.refusal, 11012);

    GoTo(5, 2, 12, 0);
    const DateTime now(2024, 5, 2, 12, 0, 0);
    const auto data = *device.LogIn().Data;
    EXPECT_EQ(Mission(data.Missions, "MIS6000001").Progress, 2);  // days in a festival that was over by then
    EXPECT_EQ(Mission(data.Missions, "MIS2000001").Progress, 2);  // and in this week
    // A date reckoned from 2030 would lie years ahead. It has come down to the first of the next
    // month.
    EXPECT_EQ(data.Status.CanBeSettingDateTime, DateTime(2024, 6, 1, 4, 0, 0));
    // This player started in 2030. A mail still dated then would fail IsAvailable.
    const auto mails = younger.LogIn().Data->Mails;
    EXPECT_EQ(mails.size(), 4u);
    for (const auto& mail : mails) EXPECT_TRUE(mail.IsAvailable(now)) << mail.Subject;
}

TEST_F(Days, StartDailyAndWeeklyMissionsAnewInAnyCall)
{
    Device other{services};
    other.Start("other device");
    device.Start("device");
    // Follow's reply carries the missions, and Unfollow before it lets it be repeated. No login
    // takes part, so a plain call has to notice the new day.
    const auto missions = [&] {
        device.Call<Server::UnfollowResponse>("Unfollow", Server::UnfollowRequest{other.player});
        return *device.Call<Server::FollowResponse>("Follow", Server::FollowRequest{other.player}).Missions;
    };
    auto now = missions();
    EXPECT_EQ(Mission(now, "MIS1000001").MissionStatus(), MissionState::Cleared);
    EXPECT_EQ(Mission(now, "MIS2000001").Progress, 1);
    EXPECT_EQ(Mission(now, "MIS2000001").ExpireDate, DateTime(2024, 5, 5, 4, 0, 0));

    GoTo(5, 2, 12, 0);
    now = missions();
    EXPECT_EQ(Mission(now, "MIS1000001").MissionStatus(), MissionState::NotClear);
    // A day without a login adds nothing to the weekly count.
    EXPECT_EQ(Mission(now, "MIS2000001").Progress, 1);

    GoTo(5, 5, 4, 0);  // Sunday
    EXPECT_EQ(Mission(missions(), "MIS2000001").Progress, 0);
}

TEST_F(Days, LetTheStrollAtHomePayForEightHoursAndWhatItCanFind)
{
    device.Start("device");
    const auto update = [&](const char* stage, int items, int coins) {
        return device.Call<Server::UpdateHomeStageResponse>("UpdateHomeStage",
                                                            Server::UpdateHomeStageRequest{stage, items, coins});
    };
    const auto first = update("HST1000001", 0, 0);
    EXPECT_EQ(first.HomeStageInfo->SelectedStageID, "HST1000001");
    ASSERT_TRUE(first.DropCoinReward && first.RetentionCoinReward);
    EXPECT_EQ(first.Status->G, 0);

    update("HST1000003", 0, 0);  // of a higher level
    EXPECT_EQ(device.refusal, 14022);
    update("HST9", 0, 0);
    EXPECT_EQ(device.refusal, 11002);

    testTime = testTime.AddSeconds(60);
    const auto claim = [&](int items, int coins) {
        return device.Call<Server::ReceiveHomeStageRewardResponse>("ReceiveHomeStageReward",
                                                                   Server::ReceiveHomeStageRewardRequest{items, coins});
    };
    const auto boast = claim(99, 9999);
    EXPECT_EQ(boast.DropCoinReward->Value, 360);  // more than anybody has found in his first minutes
    claim(-1, 0);
    EXPECT_EQ(device.refusal, 11002);

    testTime = testTime.AddHours(20);
    const auto night = claim(0, 7);
    EXPECT_EQ(night.RetentionCoinReward->Value, 8 * 350);
    EXPECT_EQ(night.DropCoinReward->Value, 7);
    // Twenty hours pay for eight, 2800 coins. The sum starts from the boast's purse, so the
    // refused claim in between must have paid nothing.
    EXPECT_EQ(night.Status->G, boast.Status->G + 8 * 350 + 7);
    EXPECT_FALSE(night.RetentionItemRewards.empty());
    int found = 0;
    for (const auto& item : night.RetentionItemRewards) found += item->Value;
    EXPECT_LE(found, 8 * 2) << "one find an hour, of two at most";
    // The time is kept by the game's clock; going over the ticks drops the UTC kind.
    EXPECT_EQ(night.HomeStage->LastRewardAcquisitionTime, DateTime((testTime + TimeSpan(9, 0, 0)).Ticks()));

    // Six claims, ten minutes apart, make an hour. The pair sums up items and coins.
    const auto countIn = [&](int claims, int items, int coins) {
        std::pair<int, int> found;
        for (int i = 0; i < claims; ++i) {
            testTime = testTime.AddMinutes(10);
            const auto reply = claim(items, coins);
            for (const auto& item : reply.DropItemRewards) found.first += item->Value;
            found.second += reply.DropCoinReward->Value;
        }
        return found;
    };
    EXPECT_EQ(countIn(6, 4, 430).second, 6 * 430) << "the luckiest hour";
    // Uses up what has gathered so far, or the liar's hour would begin with a remainder and could
    // pay more than 3600.
    countIn(1, 99, 9999);
    const auto liar = countIn(6, 99, 9999);
    EXPECT_EQ(liar.second, 3600);
    EXPECT_LE(liar.first, 12 * 2) << "one find in five minutes";
}
