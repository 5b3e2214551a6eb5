#include "game/data/helpers/progress.h"
#include "game/home/mission_data.h"
#include "game/home/mission_node.h"
#include "tests/home/at_home.h"

using namespace Orvane;

namespace {

struct Gifts : AtHome {};

}

TEST_F(Gifts, OfMissionsArriveWhereTheyAreKept)
{
    ASSERT_TRUE(EtcHelper::ShouldShowBadge(BadgeType::Mission));
    const int gold = State().CurrentUser.Status.G;
    auto& hand = stage->hand;
    hand.Tap("OpenToMission");
    hand.WaitFor("Menu_Mission");
    hand.Tap("Tips/CloseButton");
    Shoot("missions");
    hand.Tap("ReceiveAllButton");
    hand.WaitFor("RewardDialog");
    Shoot("missions_received");
    EXPECT_EQ(State().CurrentUser.Status.G, gold + 500);
    hand.Tap("RewardDialog/OKButton");
    stage->Pass(0.25s);
    hand.Shoot("build/missions_flight.png");
    hand.WaitUntilGone("RewardDialog");
    Shoot("missions_taken");
    hand.Expect("500", "Menu_Mission/Gold/Count");
}

TEST_F(Gifts, OfMailsAreTakenAtOnce)
{
    ASSERT_TRUE(EtcHelper::ShouldShowBadge(BadgeType::Mail));
    auto& hand = stage->hand;
    auto& mails = State().CurrentUser.Mails;
    ASSERT_GT(mails.size(), 1u);
    mails.back().DeliveryDate = mails.front().DeliveryDate.AddSeconds(1);  // the newest stands on top
    hand.Tap("ToMail");
    hand.WaitFor("Menu_Mail");
    hand.Expect(mails.back().Subject, "MailNode/TitleText");
    Shoot("mails");
    hand.Tap("MailNode/TitleText");
    hand.WaitFor("MailDialog");
    Shoot("mail");
    hand.Tap("MailDialog/BottomButton");
    hand.Tap("RewardDialog/OKButton");
    hand.WaitUntilGone("RewardDialog");
    hand.WaitUntilGone("MailDialog");
    hand.Tap("AllOpenButton");
    hand.WaitFor("RewardDialog");
    Shoot("mails_received");
    hand.Tap("RewardDialog/OKButton");
    hand.WaitUntilGone("RewardDialog");
    EXPECT_FALSE(EtcHelper::ShouldShowBadge(BadgeType::Mail));
    hand.Tap("DeleteAllReaded");
    hand.WaitFor("NoMailText");
    Shoot("mails_none");
}
