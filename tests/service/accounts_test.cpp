/*
 * Checks the rules by which an account is opened, shared and shut, with two devices that talk
 * directly to the services. A device keeps the player, the ticket and the refusal of its last
 * call, and the tests read these after each step; a refusal of 0 means success. Several secrets
 * can open one account, a password among them in the form of the player's ID followed by the
 * password itself. The last test reads the stored files instead of the replies.
 */
#include <gmock/gmock.h>

#include "engine/core/files.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane::Accounts;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

struct AccountsTest : testing::Test {
    service::Services services{TestSettings()};
    // The devices are built on the services, so the services have to be declared before them.
    Device anna{services};
    Device ben{services};

    void SetUp() override
    {
        anna.LogInToAccount("anna's device");
        ben.LogInToAccount("ben's device");
    }

    int Login(Device& device, const std::string& customID)
    {
        // With false, an unknown secret is refused with 1001 instead of opening a new account, so
        // the result shows whether the secret belongs to anyone.
        device.LogInToAccount(customID, false);
        return device.refusal;
    }
};

}

TEST_F(AccountsTest, OpenWithAnyOfTheirSecretsAndWithNoOther)
{
    // Copied, because a later login writes the device's player anew and the comparison needs the
    // first one.
    const auto player = anna.player;
    anna.Account<LinkCustomIDResult>("LinkCustomID", LinkCustomIDRequest{player + "PASSWORD01"});
    EXPECT_EQ(anna.refusal, 0);
    EXPECT_EQ(Login(anna, player + "PASSWORD02"), 1001);
    EXPECT_EQ(Login(anna, player + "PASSWORD01"), 0);
    EXPECT_EQ(anna.player, player);
    EXPECT_EQ(services.PlayerOf(anna.ticket), player);

    anna.Account<UnlinkCustomIDResult>("UnlinkCustomID", UnlinkCustomIDRequest{"anna's device"});
    EXPECT_EQ(Login(anna, "anna's device"), 1001);
}

TEST_F(AccountsTest, AreShutByANewPasswordToWhoHasMadeAKeyOfHisOwn)
{
    const auto link = [](Device& device, const std::string& key) {
        device.Account<LinkCustomIDResult>("LinkCustomID", LinkCustomIDRequest{key});
    };
    // A device can give up a secret only while it is logged in to the account that the secret
    // opens.
    const auto giveUp = [&](const std::string& key) {
        anna.Account<UnlinkCustomIDResult>("UnlinkCustomID", UnlinkCustomIDRequest{key});
        EXPECT_EQ(anna.refusal, 0);
    };
    const auto player = anna.player;
    link(anna, player + "PASSWORD01");
    // Ben is now inside Anna's account, so the key he links next opens hers and not his own.
    Login(ben, player + "PASSWORD01");  // he has seen it
    link(ben, "the thief's own");

    Login(anna, player + "PASSWORD01");
    link(anna, player + "PASSWORD02");  // and the device dies before it has stored this one
    giveUp("anna's device");
    // Linking a second password must not shut the first. Otherwise a device that broke off between
    // linking and storing would be locked out for good.
    EXPECT_EQ(Login(anna, player + "PASSWORD01"), 0) << "which is all that it knows";

    link(anna, player + "PASSWORD03");
    // Giving up the old password is the step that shuts the other keys. The thief's key and
    // PASSWORD02 stop working although nobody unlinked them by name, and only PASSWORD03, linked
    // just before, remains. The new password therefore has to be linked before the old one is
    // given up.
    giveUp(player + "PASSWORD01");
    for (const auto& key : {"the thief's own", "anna's device"}) EXPECT_EQ(Login(ben, key), 1001) << key;
    EXPECT_EQ(Login(ben, player + "PASSWORD02"), 1001);
    EXPECT_EQ(Login(anna, player + "PASSWORD03"), 0);
    EXPECT_EQ(anna.player, player);
}

TEST_F(AccountsTest, LoseASecretToAnotherOnlyWhenThatIsMeant)
{
    ben.Account<LinkCustomIDResult>("LinkCustomID", LinkCustomIDRequest{"anna's device"});
    EXPECT_EQ(ben.refusal, 1071);
    // Another player's secret is answered like one that does not exist.
    ben.Account<UnlinkCustomIDResult>("UnlinkCustomID", UnlinkCustomIDRequest{"anna's device"});
    EXPECT_EQ(ben.refusal, 1001);
    // The last field asks for the secret even if it belongs to someone else. It then moves, so
    // Anna's device opens Ben's account afterwards.
    ben.Account<LinkCustomIDResult>("LinkCustomID", LinkCustomIDRequest{"anna's device", true});
    EXPECT_EQ(Login(anna, "anna's device"), 0);
    EXPECT_EQ(anna.player, ben.player);
}

TEST_F(AccountsTest, StopWhoGuessesPasswords)
{
    // Nor does it help to offer the guess as a secret of one's own.
    anna.Account<LinkCustomIDResult>("LinkCustomID", LinkCustomIDRequest{anna.player + "PASSWORD01"});
    // PASSWORD01 is right and PASSWORD02 is wrong, yet both get the same refusal, even with the
    // taking over of secrets asked for. The answer gives no hint which guess was good.
    for (const char* guess : {"PASSWORD01", "PASSWORD02"}) {
        ben.Account<LinkCustomIDResult>("LinkCustomID", LinkCustomIDRequest{anna.player + guess, true});
        EXPECT_EQ(ben.refusal, 1071) << guess;
    }
    for (int i = 0; i < 10; ++i) {
        // Every other attempt also asks for a new account, which must not be made under a key that
        // starts with a player's ID.
        ben.LogInToAccount(anna.player + std::to_string(i), i % 2 == 0);
        EXPECT_EQ(ben.refusal, 1001);
    }
    // After so many wrong guesses even the right password is refused, until the wait of eleven
    // minutes below is over.
    EXPECT_EQ(Login(ben, anna.player + "PASSWORD01"), 1199);
    EXPECT_EQ(Login(ben, "anna's device"), 0) << "others behind the same address still get in";
    testTime = testTime.AddMinutes(11);
    EXPECT_EQ(Login(ben, anna.player + "PASSWORD01"), 0);
}

TEST_F(AccountsTest, AreNotMadeEndlesslyFromOneAddress)
{
    const auto login = [&](const std::string& secret, const char* from) {
        // The request is put together by hand so that the address it comes from can be chosen.
        return services
            .Answer({.Path = "/Account/api/LoginWithCustomID",
                     .Body = engine::ToJson(LoginWithCustomIDRequest{TitleID, secret, true}),
                     .From = from})
            .Status;
    };
    // Counts up to the first refusal: "phone 0" to "phone 199" get accounts and "phone 200" does
    // not. The bound of 1000 ends the loop if no refusal comes.
    int made = 0;
    while (made < 1000 && login("phone " + std::to_string(made), "10.0.0.1") == 200) ++made;
    EXPECT_EQ(made, 200);
    // An account that exists already can still be entered from the exhausted address, as nothing
    // new is made.
    EXPECT_EQ(login("phone 1", "10.0.0.1"), 200);
    EXPECT_EQ(login("new phone", "10.0.0.2"), 200);
}

TEST_F(AccountsTest, RefuseWhatMakesNoSense)
{
    Device stranger{services};
    stranger.Account<GetTimeResult>("GetTime", GetTimeRequest{});
    EXPECT_EQ(stranger.refusal, 1074);
    anna.Account<GetTimeResult>("Format", GetTimeRequest{});
    EXPECT_EQ(anna.refusal, 1071);
    anna.Account<GetPlayerProfileResult>("GetPlayerProfile", GetPlayerProfileRequest{"NOBODY"});
    EXPECT_EQ(anna.refusal, 1001);
    anna.Account<LoginWithCustomIDResult>("LoginWithCustomID", LoginWithCustomIDRequest{"ANOTHER", "x", true});
    EXPECT_EQ(anna.refusal, 1004);
    // Two characters, 26 characters, nothing at all, and an insult.
    for (const char* name : {"ソラ", "12345678901234567890123456", "", "クタバレです"}) {
        anna.Account<UpdateUserTitleDisplayNameResult>("UpdateUserTitleDisplayName",
                                                       UpdateUserTitleDisplayNameRequest{name});
        EXPECT_EQ(anna.refusal, 1000) << name;
    }
    // An avatar is two entries with one comma between them, and entries may be empty.
    // "CHR1008001," and "," pass, while a missing comma, a third entry, markup or an entry without
    // a number is refused. In this list the valid ones are just those that end with a comma.
    for (const char* avatar : {"CHR1008001", "CHR1008001,", ",", "CHR1,<b>", "CHR,CHR1", "CHR1,CHR2,CHR3"}) {
        anna.Account<UpdateAvatarUrlResult>("UpdateAvatarUrl", UpdateAvatarUrlRequest{avatar});
        EXPECT_EQ(anna.refusal, std::string_view(avatar).ends_with(",") ? 0 : 1000) << avatar;
    }
    services.Trouble.BannedPlayers.insert(anna.player);
    EXPECT_EQ(Login(anna, "anna's device"), 1002);
}

TEST_F(AccountsTest, ShowOthersWhatTheyAskFor)
{
    ben.Account<UpdateUserTitleDisplayNameResult>("UpdateUserTitleDisplayName",
                                                  UpdateUserTitleDisplayNameRequest{"ソラボル"});
    ben.Account<UpdateAvatarUrlResult>("UpdateAvatarUrl", UpdateAvatarUrlRequest{"CHR1008001,CHR1008001"});
    EXPECT_TRUE(anna.Account<AddFriendResult>("AddFriend", AddFriendRequest{ben.player}).IsNew);
    // Adding a friend twice is no error; only IsNew tells the difference.
    EXPECT_FALSE(anna.Account<AddFriendResult>("AddFriend", AddFriendRequest{ben.player}).IsNew);
    EXPECT_EQ(anna.refusal, 0);

    const auto friends = anna.Account<GetFriendsListResult>("GetFriendsList", GetFriendsListRequest{{true}}).Friends;
    ASSERT_EQ(friends.size(), 1u);
    EXPECT_EQ(friends[0].FriendID, ben.player);
    EXPECT_EQ(friends[0].Profile.DisplayName, "ソラボル");
    // The request asks for the display name alone, so the avatar stays empty although Ben has sent
    // one.
    EXPECT_EQ(friends[0].Profile.AvatarUrl, "");

    const auto texts = anna.Account<GetTitleDataResult>("GetTitleData", GetTitleDataRequest{{"FAQ_URL", "SECRETS"}});
    // A key that is not for players is left out of the reply without a refusal.
    ASSERT_EQ(texts.Data.size(), 1u);
    EXPECT_THAT(texts.Data.at("FAQ_URL"), testing::StartsWith("https://"));
    EXPECT_EQ(anna.Account<GetTimeResult>("GetTime", GetTimeRequest{}).Time, testTime);
}

TEST(AccountsFile, HoldsNoSecret)
{
    const TemporaryFolder folder;
    // Where data is not kept in the folder that was asked for, there would be nothing to read
    // below.
    if (StoreIn(folder.path) != folder.path) GTEST_SKIP() << "there is no file";
    service::Services services(TestSettings(folder.path));
    Device device{services};
    const auto login = device.Start("a secret of the device");
    device.Account<LinkCustomIDResult>("LinkCustomID", LinkCustomIDRequest{device.player + "PASSWORD01"});

    std::string kept;
    for (const auto& file : engine::ListFiles(folder.path)) kept += engine::ReadFile(file);
    // Finding the player's ID proves that the account was written, without which the absence of
    // secrets would mean nothing.
    EXPECT_THAT(kept, HasSubstr(device.player));
    for (const auto& secret : {std::string("a secret of the device"), std::string("PASSWORD01"), device.ticket,
                               login.Data->MetaData.Nonce}) {
        // An empty text is found in any other, so a login without a ticket or nonce has to stop
        // the test here and not look like a leak.
        ASSERT_THAT(secret, Not(IsEmpty()));
        EXPECT_EQ(kept.find(secret), std::string::npos) << secret;
    }
}
