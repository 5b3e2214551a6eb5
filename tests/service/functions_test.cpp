/*
 * Tests single calls of the services: tokens, following, profiles, notices, the word filter,
 * missions and mails. Many tests write a state close to a limit into the database, make the call,
 * and compare the reply, the refusal code and what a later login tells. Anna is mostly the player
 * under test, and Ben looks at her from outside. Refusal codes are read straight after the call
 * they belong to.
 */
#include <gmock/gmock.h>

#include <functional>

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "game/data/server/account.h"
#include "game/data/server/follow.h"
#include "game/data/server/information.h"
#include "game/data/server/mail.h"
#include "game/data/server/shop.h"
#include "game/data/server/validate.h"
#include "tests/service/change_player.h"
#include "tests/service/device.h"
#include "tests/support/changed_content.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

namespace {

// Both players start on the same services at noon of 1 May 2024 by the game's clock, so that day's
// login is already behind them. The folder is declared first so that it outlives the services.
struct Functions : testing::Test {
    TemporaryFolder folder;
    service::Services services{TestSettings(folder.path)};
    Device anna{services};
    Device ben{services};

    void SetUp() override
    {
        anna.Start("anna's device");
        ben.Start("ben's device");
    }

    void Change(const std::function<void(service::Player&)>& change) { ChangePlayer(folder, anna.player, change); }
};

}

TEST_F(Functions, TokensAreBoughtWithFreeOrbsAndItemsFirst)
{
    using Server::TokenRecoverType;
    Change([](auto& player) {
        player.Orb = {.Paid = 10, .Bonus = 3, .Free = 4};
        player.TokenRecover = {.Paid = 1, .Free = 1};
        player.Status.Token = 50;
    });
    const auto recover = [&](TokenRecoverType type) {
        return anna.Call<Server::RecoverTokenResponse>("RecoverToken", Server::RecoverTokenRequest{type});
    };
    // A token grows in 120 seconds, so 365 seconds bring three. They are added before the
    // purchase: 50 + 3 + 200 = 253.
    testTime = testTime.AddSeconds(3 * 120 + 5);
    auto reply = recover(TokenRecoverType::Orb);
    EXPECT_EQ(reply.Status->Token, 50 + 3 + 200);
    EXPECT_EQ(reply.Status->TokenRecoverTime, DateTime(2024, 5, 1, 12, 6, 5));  // the next one grows from now on
    // The price of ten takes the 4 free orbs, the 3 of the bonus and then 3 of the 10 paid ones.
    EXPECT_EQ(ToJson(*reply.Orb), R"({"Paid":7,"Bonus":0,"Free":0})");
    reply = recover(TokenRecoverType::TokenRecoverItem);
    // An item brings 200 as well. The free one goes before the paid one, and a third try finds
    // none.
    EXPECT_EQ(reply.Status->Token, 453);
    EXPECT_EQ(ToJson(*reply.TokenRecover), R"({"Paid":1,"Free":0})");
    EXPECT_EQ(ToJson(*recover(TokenRecoverType::TokenRecoverItem).TokenRecover), R"({"Paid":0,"Free":0})");
    recover(TokenRecoverType::TokenRecoverItem);
    EXPECT_NE(anna.refusal, 0);
    // Seven orbs are left, less than the price.
    recover(TokenRecoverType::Orb);
    EXPECT_EQ(anna.refusal, 14020);
}

TEST_F(Functions, FollowersSeeEachOthersFavourites)
{
    const auto lists = [](Device& device) {
        return device.Call<Server::GetFollowAndFollowerListResponse>("GetFollowAndFollowerList",
                                                                     Server::GetFollowAndFollowerListRequest{});
    };
    anna.Call<Server::FollowResponse>("Follow", Server::FollowRequest{ben.player});
    const auto annas = lists(anna);
    ASSERT_EQ(annas.UserFollows.size(), 1u);
    EXPECT_TRUE(annas.UserFollowers.empty());
    const auto& shown = annas.UserFollows[0];
    // Follow holds the one who follows, and Follower the one he follows.
    EXPECT_EQ(shown.UserFollow.Follow, anna.player);
    EXPECT_EQ(shown.UserFollow.Follower, ben.player);
    EXPECT_EQ(shown.UpdateDate, DateTime(2024, 5, 1, 12, 0, 0));
    ASSERT_EQ(shown.AssistCharacter.size(), 2u);
    EXPECT_EQ(shown.AssistCharacter[0]->ID, "CHR1008001");

    ASSERT_EQ(lists(ben).UserFollowers.size(), 1u);
    const auto get = ben.Call<Server::GetFollowResponse>("GetFollow", Server::GetFollowRequest{anna.player});
    EXPECT_TRUE(get.IsFollower);
    // Ben's list has to forget her too, and Anna follows nobody when the count below begins.
    anna.Call<Server::UnfollowResponse>("Unfollow", Server::UnfollowRequest{ben.player});
    EXPECT_TRUE(lists(ben).UserFollowers.empty());

    int followed = 0;
    // The count goes up before the refusal is looked at: a hundred succeed, and the 101st is
    // refused but counted. The bound of 200 ends the loop if no limit holds.
    for (; anna.refusal == 0 && followed < 200; ++followed) {
        Device other{services};
        other.LogInToAccount("device " + std::to_string(followed));
        other.LogIn();
        anna.Call<Server::FollowResponse>("Follow", Server::FollowRequest{other.player});
    }
    EXPECT_EQ(followed, 101);  // the last one was refused

    service::Database database(DatabaseIn(folder.path));
    service::PlayerStore players(database);
    database.AsAWhole([&] {
        // 999 followers written straight into the store leave room for one. Ben becomes the
        // thousandth, and the last one comes too late, so the order of the two matters.
        for (int i = 0; i < 999; ++i) {
            service::Player follower;
            follower.ID = "somebody " + std::to_string(i);
            database.Do("INSERT INTO accounts (id, created, last_login) VALUES (?, 0, 0)", {follower.ID});
            players.Add(follower);
            players.Follow(follower.ID, anna.player, testTime);
        }
    });
    Device last{services};
    last.Start("the last one's device");
    for (auto* one : {&ben, &last}) {
        one->Call<Server::FollowResponse>("Follow", Server::FollowRequest{anna.player});
        EXPECT_EQ(one->refusal != 0, one == &last) << "a thousand may follow her";
    }
}

TEST_F(Functions, AProfileShowsTwoDifferentCharactersOfOnesOwn)
{
    const auto update = [&](const char* first, const char* second) {
        return anna.Call<Server::UpdateProfileResponse>("UpdateProfile",
                                                        Server::UpdateProfileRequest{first, second, "アンナ"});
    };
    for (const char* second : {"CHR1073002", "CHR3064004", ""}) {  // the same, not hers, none
        update("CHR1073002", second);
        EXPECT_EQ(anna.refusal, 14022) << second;
    }
    EXPECT_EQ(update("CHR1073002", "CHR1008001").Status->FavoriteCharacterID, "CHR1073002");
    const auto seen = ben.Call<Server::GetFollowResponse>("GetFollow", Server::GetFollowRequest{anna.player});
    EXPECT_EQ(seen.UserFollow.AssistCharacter.at(0)->ID, "CHR1073002");
    // What Ben is shown of her character comes without its next panels.
    EXPECT_TRUE(seen.UserFollow.AssistCharacter.at(0)->NextReleasePanelIDs.empty());
}

TEST_F(Functions, NoticesComeNewestFirstAndInPages)
{
    const std::string file = "settings/Services/Information.json";
    // These services get content of their own, in which a dated notice gives the order something
    // to sort.
    auto settings = TestSettings();
    settings.Content = ContentWith(  // the game's own, of which one has a date
        folder.path, file,
        Replace(ReadFile("content/" + file), R"("Event",)", R"("Event", "StartDate": "2024-01-15",)"));
    service::Services library(settings);
    Device reader{library};
    reader.Start("reader's device");
    const auto list = [&](const std::string& after) {
        return reader
            .Call<Server::GetInformationListResponse>("GetInformationList", Server::GetInformationListRequest{after})
            .InformationTitles;
    };
    const auto first = list("");
    ASSERT_GT(first.size(), 1u);
    for (std::size_t i = 1; i < first.size(); ++i) EXPECT_GE(first[i - 1].StartDate, first[i].StartDate);
    // A page begins after the given notice: after the first all but one remain, after the last
    // none. An unknown ID is refused rather than taken for the beginning.
    EXPECT_EQ(list(first[0].ID).size(), first.size() - 1);
    EXPECT_TRUE(list(first.back().ID).empty());
    list("INF");
    EXPECT_EQ(reader.refusal, 11002);
    for (const auto& title : first) {
        const auto detail = reader.Call<Server::GetInformationDetailResponse>(
            "GetInformationDetail", Server::GetInformationDetailRequest{title.ID});
        EXPECT_EQ(detail.Title, title.Title);
        EXPECT_EQ(detail.InformationType, title.InformationType);
        EXPECT_EQ(detail.StartDate, title.StartDate);
        EXPECT_FALSE(detail.Body.empty());
        EXPECT_NE(detail.SceneType, SceneType::Account);  // no button leads there
    }
    // StartDate goes by the game's clock, so nine hours come off for testTime. A second earlier
    // just the newest is missing, which holds as long as no other notice shares its date.
    for (const std::size_t early : {0, 1}) {  // a notice is there from its very second on
        testTime = first[0].StartDate.AddHours(-9).AddSeconds(early ? -1 : 0);
        EXPECT_EQ(list("").size(), first.size() - early);
    }
}

// A case is the text sent, whether it passes, and the text that comes back. Outer spaces and line
// breaks are taken out, so a lone ideographic space ends up empty and fails. Full-width letters,
// mixed case or spaces between the letters don't get a word through, and a refused word comes back
// as it was sent.
TEST_F(Functions, BannedWordsDontHide)
{
    const std::tuple<const char*, bool, const char*> cases[] = {
        {" もりの子 ", true, "もりの子"},
        {"もり\nの子", true, "もりの子"},
        {"　", false, ""},
        {"ＦｕＣＫ", false, "ＦｕＣＫ"},
        {"s h i t", false, "s h i t"},
        {"シネマ", true, "シネマ"},
        {"キチガイ", false, "キチガイ"},
        {"♪ソラ★", true, "♪ソラ★"},
        {"ソラ🌸", false, "ソラ🌸"},  // no device can draw it
    };
    for (const auto& [text, approval, stored] : cases) {
        const auto reply = anna.Send<Server::ValidateResponse>(
            anna.Pack("/NGWord/api/Validate", Server::ValidateRequest{anna.player, text}));
        EXPECT_EQ(reply.Approval, approval) << text;
        EXPECT_EQ(reply.Text, stored);
    }
}

// Whoever leaves the tables comes back with them; until then the game must not be told of him.
TEST_F(Functions, CharactersWithoutARowAreKeptOutOfSight)
{
    // A copy of a real character under an ID without a row; level 7 is the mark by which it is
    // known again.
    Change([](auto& player) {
        auto lost = *player.Characters[0];
        lost.ID = "CHR9999999";
        lost.LV = 7;
        player.Characters.push_back(std::make_shared<UserCharacter>(lost));
    });
    EXPECT_EQ(anna.LogIn().Data->Characters.size(), 3u);
    // Change serves for reading here. The login must have moved the character into the notes with
    // its level, not dropped it. ASSERT_EQ leaves just the lambda, not the test.
    Change([](auto& player) {
        ASSERT_EQ(player.Notes.LeftTheGame.size(), 1u);
        EXPECT_EQ(player.Notes.LeftTheGame[0]->LV, 7);
    });
}

TEST_F(Functions, RewardsOfMissionsAreTakenOnceAndCountForThePass)
{
    // Sets up three edges at once: a cleared mission that ran out a second before noon, a purse
    // with room for 200 coins, and a pass at 40 points.
    Change([](auto& player) {
        auto& late = *std::ranges::find(player.Missions, "MIS1000002", &UserMission::ID);
        late.Status = static_cast<int>(MissionState::Cleared);
        late.ExpireDate = DateTime(2024, 5, 1, 11, 59, 59);
        player.Status.G = 99'999'999 - 200;
        player.Passes.front().PassPoint = 40;
    });
    const auto receive = [&] {
        return anna.Call<Server::ReceiveMissionResponse>("ReceiveMission",
                                                         Server::ReceiveMissionRequest{{"MIS1000001", "MIS1000002"}});
    };
    const auto reply = receive();  // who logs in has done the first
    // The expired mission is passed over without refusing the call.
    ASSERT_EQ(reply.Rewards.size(), 1u);
    EXPECT_EQ(reply.Rewards[0]->Value, 500);
    // Of the 500 coins 200 fit; the other 300 become an attachment.
    EXPECT_EQ(reply.Status->G, 99'999'999);
    EXPECT_EQ(anna.LogIn().Data->Mails.back().Attachments.at(0)->Value, 300) << "what doesn't fit comes by mail";
    EXPECT_EQ(reply.Passes->front().PassPoint, 50);
    EXPECT_EQ(reply.Passes->front().CurrentTierPosition, 1);
    // One mission is taken and the other expired, so nothing is left to receive.
    receive();
    EXPECT_EQ(anna.refusal, 14022);
}

// What nobody has taken yet goes only if there is nothing else.
TEST_F(Functions, AFullMailBoxGivesUpWhatIsTakenOrElseWhatWouldExpireFirst)
{
    // In the first round mail 500 has been taken and goes, though mail 0 expires sooner. In the
    // second none is taken, so mail 0 goes, as its date is the earliest.
    for (const std::string gone : {"500", "0"}) {
        Change([&](auto& player) {
            // The first round takes this mission, so the second needs it cleared again.
            std::ranges::find(player.Missions, "MIS1000001", &UserMission::ID)->Status =
                static_cast<int>(MissionState::Cleared);
            player.Status.G = 2'000'000'000;  // so that a mission's reward comes by mail
            player.Mails.clear();
            // The IDs follow the expiry dates, from 1 June 2024 on. The coin in each makes them
            // count as not yet taken.
            for (int i = 0; i < 1000; ++i) {
                player.Mails.push_back({.ID = std::to_string(i),
                                        .DeliveryDate = DateTime(2024, 5, 1),
                                        .ExpireDate = DateTime(2024, 6, 1).AddDays(i),
                                        .Attachments = {std::make_shared<GItem>(1)}});
            }
            if (gone != "0") player.Mails[500].ReceivedDate = DateTime(2024, 5, 2);
        });
        anna.Call<Server::ReceiveMissionResponse>("ReceiveMission", Server::ReceiveMissionRequest{{"MIS1000001"}});
        const auto mails = anna.LogIn().Data->Mails;
        // One mail went and the one with the reward came.
        EXPECT_EQ(mails.size(), 1000u);
        for (const std::string id : {"0", "500", "999"}) {
            EXPECT_EQ(std::ranges::count(mails, id, &UserMail::ID), id == gone ? 0 : 1) << id << " of " << gone;
        }
    }
}

TEST_F(Functions, MailsAreTakenWholeOrNotAtAll)
{
    Change([](auto& player) {
        player.Mails.clear();
        // With 9990 held, the 999999 in "much" don't fit, and its coins have to wait with them.
        player.Materials = {{"ITM2000001", 9990}};
        const auto mail = [&](const char* id, std::vector<AnyItem> items, int lastDay = 30) {
            player.Mails.push_back({.ID = id,
                                    .DeliveryDate = DateTime(2024, 5, 1),
                                    .ExpireDate = DateTime(2024, 5, lastDay),
                                    .Attachments = std::move(items)});
        };
        mail("much", {std::make_shared<GItem>(7), std::make_shared<MaterialItem>("ITM2000001", 999999)});
        mail("little", {std::make_shared<MaterialItem>("ITM2000002", 3)});
        mail("full", {std::make_shared<MaterialItem>("ITM2000003", 99999)});  // just as many as fit
        mail("words", {});
        mail("late", {std::make_shared<GItem>(7)}, 1);
    });
    const auto reply = anna.Call<Server::ReceiveMailAttachmentAllResponse>("ReceiveMailAttachmentAll",
                                                                           Server::ReceiveMailAttachmentAllRequest{});
    EXPECT_TRUE(reply.AnyOverLimitItem);
    std::string open;
    for (const auto& mail : *reply.Mails) open += mail.IsReceived() ? "" : mail.ID;
    // A mail without attachments counts as received, so "words" isn't among the open ones. "late"
    // expired at midnight, twelve hours before the test's clock.
    EXPECT_EQ(open, "muchlate");

    const int coins = anna.LogIn().Data->Status.G;
    // One is taken already and the other expired, so asking again must change neither materials
    // nor coins.
    const auto again = anna.Call<Server::ReceiveMailAttachmentResponse>(
        "ReceiveMailAttachment", Server::ReceiveMailAttachmentRequest{{"little", "late"}});
    EXPECT_EQ(again.Materials->size(), reply.Materials->size());
    EXPECT_EQ(std::ranges::find(*again.Materials, "ITM2000002", &UserCount::ID)->Count, 3);
    EXPECT_EQ(anna.LogIn().Data->Status.G, coins);

    // Reading is separate from taking: "much" can be read while its items wait.
    const auto read = anna.Call<Server::ReadMailResponse>("ReadMail", Server::ReadMailRequest{"much"});
    EXPECT_TRUE(std::ranges::find(*read.Mails, "much", &UserMail::ID)->IsRead());
    anna.Call<Server::ReadMailResponse>("ReadMail", Server::ReadMailRequest{"late"});
    EXPECT_EQ(anna.refusal, 14022);
    // "little" and "full" are taken and go. "much" still holds its items, nobody has read "words",
    // and "late" stays although it has expired.
    const auto rest = anna.Call<Server::DeleteMailAllResponse>("DeleteMailAll", Server::DeleteMailAllRequest{});
    std::string left;
    for (const auto& mail : *rest.Mails) left += mail.ID + " ";
    EXPECT_EQ(left, "much words late ");
}
