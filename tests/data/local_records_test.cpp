/*
 * Writes small records into the local preferences and checks what the classes above them make of
 * these: read marks of badges, the date of the accepted terms, hidden announcements. Each test
 * sets up its own TestStage before it touches them. The test of the display name puts a
 * ScriptedServer in place of the backend, which hands out its answers in the order of the calls.
 */
#include <gtest/gtest.h>

#include "framework/prefs/player_prefs.h"
#include "game/server/backend_api.h"
#include "game/state/badge_state.h"
#include "game/state/user_config.h"
#include "tests/server/scripted_server.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(BadgeState, ForgetsWhatIsGoneAndKeepsWhatIsNewUnread)
{
    TestStage stage;
    PlayerPrefsStaticInstance::SetString("Unread_Mission", "a,b");
    PlayerPrefsStaticInstance::SetString("Read_Mission", "c");

    // "a" is no longer in the list and drops out, "b" stays unread and "c" read, and "d", which
    // neither record knows, joins the unread: "a,b" becomes "b,d".
    BadgeStateSaveData().UpdateData(BadgeType::Mission, {"b", "c", "d"});

    EXPECT_EQ(PlayerPrefsStaticInstance::GetString("Read_Mission"), "c");
    EXPECT_EQ(PlayerPrefsStaticInstance::GetString("Unread_Mission"), "b,d");
}

TEST(UserConfig, AsksAgainWhenTheTermsAreNewer)
{
    TestStage stage;
    const DateTime first(2024, 1, 1);
    EXPECT_TRUE(OthersDataVersions::IsFirstTimeTermOfService());
    EXPECT_TRUE(OthersDataVersions::IsUpdateTermOfService(first));

    OthersDataVersions::UpdateTermOfService(first);
    EXPECT_FALSE(OthersDataVersions::IsFirstTimeTermOfService());
    EXPECT_FALSE(OthersDataVersions::IsUpdateTermOfService(first));
    // The same date doesn't count as newer; a day later does.
    EXPECT_TRUE(OthersDataVersions::IsUpdateTermOfService(first.AddDays(1)));
}

TEST(UserConfig, HidesOneAnnouncement)
{
    TestStage stage;
    UserConfig::SetNonShowAnnounce("LAN1");
    EXPECT_TRUE(UserConfig::HasNonShowAnnounce("LAN1"));
    EXPECT_FALSE(UserConfig::HasNonShowAnnounce("LAN2"));
}

TEST(UserConfig, TakesANameOnlyAsOthersMaySeeIt)
{
    TestStage stage;
    ScriptedServer server;
    server.answers = {{.Body = R"({"Version":"1.0","Approval":false})"},
                      {.Body = R"({"Version":"1.0","Approval":true,"Text":"Ann"})"},
                      {.Body = R"({"DisplayName":"Ann"})"}};
    // This call uses up the first answer alone: the refusal throws before the name is sent.
    EXPECT_THROW(stage.Run(UserConfig::UpdateDisplayName("P1", "bad")), UserConfig::InvalidNameException);

    BackendAPI::Current().SessionTicket = "ticket";
    stage.Run(UserConfig::UpdateDisplayName("P1", " Ann"));
    ASSERT_EQ(server.asked.size(), 3u);
    // What is sent agrees with the Text of the approval, without the blank that was typed.
    EXPECT_EQ(server.asked[2].body["DisplayName"].AsString(), "Ann");
}
