/*
 * Checks when LoginBonusData lets a day of a bonus be shown: the day must exist, the bonus must be
 * running, and the day must be neither waiting nor already received.
 */
#include "game/data/login_bonus_data.h"

#include <gtest/gtest.h>

#include "framework/clock/backend_chrono.h"
#include "game/data/models/home.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(LoginBonus, IsShownOnceADayWhileItRuns)
{
    TestStage stage;
    BackendChrono::Reset(DateTime(2024, 5, 10, 3, 0, 0, DateTimeKind::Utc));
    const auto bonus = std::make_shared<Models::LoginBonusDetail>();
    bonus->ID = "LGB1";
    bonus->LoginBonusReward.resize(7);
    bonus->StartDate = DateTime(2024, 5, 1);
    bonus->EndDate = DateTime(2024, 5, 20);

    LoginBonusData data;
    EXPECT_TRUE(data.CanShowLoginBonus(*bonus, 7));
    EXPECT_FALSE(data.CanShowLoginBonus(*bonus, 8));  // there is no such day
    EXPECT_FALSE(data.CanShowLoginBonus(*bonus, 0));
    data.UserLoginBonus.push_back({bonus, 3});
    EXPECT_FALSE(data.CanShowLoginBonus(*bonus, 3));  // it waits already

    data.SetReceivedLoginBonus("LGB1");
    data.ClearLoginBonus();
    // Day 3 stays closed although the waiting list is empty, so what was received is remembered
    // apart from it. Day 4 is free.
    EXPECT_FALSE(data.CanShowLoginBonus(*bonus, 3));
    EXPECT_TRUE(data.CanShowLoginBonus(*bonus, 4));

    // The clock stands at 10 May, so this end date is past.
    bonus->EndDate = DateTime(2024, 5, 9);
    EXPECT_FALSE(data.CanShowLoginBonus(*bonus, 4));
    data.UserLoginBonus.push_back({bonus, 3});
    data.ClearLoginBonus();  // it is over and may come again some day
    bonus->EndDate = DateTime(2024, 5, 20);
    EXPECT_TRUE(data.CanShowLoginBonus(*bonus, 3));
}
