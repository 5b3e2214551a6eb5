/*
 * Receives the gifts of missions and of mails on their screens, and compares the whole text of a
 * screen before and after. These texts depend on what the services hand a new player and on the
 * stage's clock, remaining times included. Badges, gold and mails are read from the state as well,
 * so that screen and state are held against each other.
 */
#include "game/data/mission_data.h"
#include "game/home/mission_node.h"
#include "game/state/progress.h"
#include "tests/home/at_home.h"

using namespace Orvane;

namespace {

struct Gifts : AtHome {};

}

TEST_F(Gifts, OfMissionsArriveWhereTheyAreKept)
{
    ASSERT_TRUE(EtcHelper::ShouldShowBadge(BadgeType::Mission));
    // Noted before anything is received, so that only the gain of 500 is checked.
    const int gold = State().CurrentUser.Status.G;
    auto& hand = stage->hand;
    hand.Tap("OpenToMission");
    hand.WaitFor("Menu_Mission");
    // The tips come by themselves at the first visit and have to go before the missions are
    // tapped.
    hand.Tap("Tips/CloseButton");
    Shoot("missions");
    // It is just past noon, so 15 hours and 59 minutes mean that the missions' day ends at four in
    // the morning.
    EXPECT_EQ(Says("Menu_Mission"),
              "ミッション 0 0 ぜんぶおぼえてる。……お昼は？ ログインする あと15時間59分 1/1 x500 x10 受け取る "
              "クエストを3回クリアする あと15時間59分 0/3 x2 x20 行く 敵を50体たおす あと15時間59分 0/50 x2 x20 行く "
              "仲間を1回強化する あと15時間59分 0/1 x1000 x10 行く 散歩のおみやげを受け取る あと15時間59分 0/1 x5 x10 "
              "行く デイリー ! 今週 ! 実績 ! イベント ! お祝い ! 期間限定 ! まとめて受け取る");
    hand.Tap("ReceiveAllButton");
    hand.WaitFor("RewardDialog");
    Shoot("missions_received");
    EXPECT_EQ(Says("RewardDialog"), "受け取った！ x500 x10 OK");
    EXPECT_EQ(State().CurrentUser.Status.G, gold + 500);
    hand.Tap("RewardDialog/OKButton");
    stage->Pass(0.25s);
    hand.Shoot("build/missions_flight.png");
    hand.WaitUntilGone("RewardDialog");
    Shoot("missions_taken");
    EXPECT_FALSE(Shows("MissionCategory/ClearImage"));  // some of the day's are left
    // The mission received has left the list and counts as 1 of 4 in the one that asks for four.
    // Nothing else is done yet, so the button for all stands in brackets.
    EXPECT_EQ(Says("Menu_Mission"),
              "ミッション 500 0 ぜんぶおぼえてる。……お昼は？ クエストを3回クリアする あと15時間59分 0/3 x2 x20 行く "
              "敵を50体たおす あと15時間59分 0/50 x2 x20 行く 仲間を1回強化する あと15時間59分 0/1 x1000 x10 行く "
              "散歩のおみやげを受け取る あと15時間59分 0/1 x5 x10 行く デイリーを4つ達成する あと15時間59分 1/4 x10 "
              "x30 デイリー 今週 ! 実績 ! イベント ! お祝い ! 期間限定 ! (まとめて受け取る)");
    hand.Expect("500", "Menu_Mission/Gold/Count");
    // The tabs share one name; a name of its own lets the second be tapped.
    stage->World().FindAllByName("MissionCategory")[1]->SetName("Weekly");
    hand.Tap("Weekly");
    hand.Expect("あと3日", "MissionNode/RemainingTimeText");
    // Opening the tab has taken the mark off 今週, though nothing was received there.
    EXPECT_EQ(Says("Menu_Mission"),
              "ミッション 500 0 ぜんぶおぼえてる。……お昼は？ 5日ログインする あと3日15時間 1/5 x1 x30 "
              "クエストを20回クリアする あと3日15時間 0/20 x3 x50 行く ボスを5体たおす あと3日15時間 0/5 x3 x50 行く "
              "だれかといっしょに1回クリアする あと3日15時間 0/1 x10 x30 行く 今週のぶんを3つ達成する あと3日15時間 "
              "0/3 x30 x40 デイリー 今週 実績 ! イベント ! お祝い ! 期間限定 ! (まとめて受け取る)");
}

TEST_F(Gifts, OfMailsAreTakenAtOnce)
{
    ASSERT_TRUE(EtcHelper::ShouldShowBadge(BadgeType::Mail));
    auto& hand = stage->hand;
    auto& mails = State().CurrentUser.Mails;
    ASSERT_GT(mails.size(), 1u);
    // One second makes the last mail the newest, so the screen has to move it to the top. The
    // check above makes sure that it isn't also the first.
    mails.back().DeliveryDate = mails.front().DeliveryDate.AddSeconds(1);  // the newest stands on top
    hand.Tap("ToMail");
    hand.WaitFor("Menu_Mail");
    hand.Expect(mails.back().Subject, "MailNode/TitleText");
    Shoot("mails");
    hand.Tap("MailNode/TitleText");
    hand.WaitFor("MailDialog");
    Shoot("mail");
    EXPECT_EQ(Says("MailDialog"),
              "毎朝の鐘 1日目 2024/05/01 12:00 〜 2024/05/31 12:00 おはようございます。今日の風は、追い風です。 x1000 "
              "受け取る");
    hand.Tap("MailDialog/BottomButton");
    hand.Tap("RewardDialog/OKButton");
    hand.WaitUntilGone("RewardDialog");
    hand.WaitUntilGone("MailDialog");
    const auto waiting = [this] {
        // Looks at whether each button is active, since the search also returns hidden ones.
        return std::ranges::count_if(stage->World().FindAllByName("MailNode/ReceiveButton"), &engine::Entity::IsActive);
    };
    EXPECT_NE(Says("Menu_Mail").find(" 整理 "), std::string::npos) << "one that was read is enough";
    EXPECT_EQ(waiting(), 2);
    hand.Tap("AllOpenButton");
    hand.WaitFor("RewardDialog");
    Shoot("mails_received");
    EXPECT_EQ(Says("RewardDialog"), "受け取った！ x350 x3000 x10 OK");
    hand.Tap("RewardDialog/OKButton");
    stage->Pass(0.5s);
    EXPECT_FALSE(EtcHelper::ShouldShowBadge(BadgeType::Mail));
    EXPECT_EQ(waiting(), 0);
    EXPECT_TRUE(Says("Menu_Mail").ends_with("整理 (まとめて受け取る)"));
    EXPECT_TRUE(hand.TryTap("MailNode/TitleText")) << "whoever has said OK goes on at once";
    hand.WaitFor("MailDialog");
    stage->Pass(0.6s);
    EXPECT_TRUE(Says("MailDialog").ends_with(" (受取済み)"));
    hand.Tap("MailDialog/CloseButton");
    hand.WaitUntilGone("MailDialog");
    // Removes what has been read, which by now is all of it.
    hand.Tap("DeleteAllReaded");
    hand.WaitFor("NoMailText");
    Shoot("mails_none");
    // 4,000 is the 1,000 of the first mail and the 3,000 received with the others.
    EXPECT_EQ(Says("Menu_Mail"), "メール 4,000 350 お届けものでーす！ 手紙は、まだ空の上です。");
}
