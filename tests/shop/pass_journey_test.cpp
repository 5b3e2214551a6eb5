/*
 * Plays the season pass and the event pass: taking rewards, skipping a tier for orbs, and finding
 * too few orbs or no pass at all. Reach sets points and tier through Change, which writes to the
 * stored player and to State alike, so a test can jump ahead without earning anything. After such
 * a jump the menu is opened anew before its words are compared. Rewards and orbs carry over from
 * step to step within a test.
 */
#include "engine/ui/label.h"
#include "game/shop/pass/season_pass_tier.h"
#include "game/ui/menu_transition_controller.h"
#include "tests/shop/owner.h"

using namespace Orvane;

namespace {

class OnThePass : public Owner {
protected:
    // The points are those of the whole pass, not of the tier, and have to fit the tier given with
    // them. The player must already have a pass with this ID, since the result of find is used
    // unchecked. Free orbs start again at 100 with each call.
    void Reach(const char* id, int points, int tier)
    {
        Change([&](auto& player) {
            auto& pass = *std::ranges::find(player.Passes, id, &UserPass::ID);
            pass.PassPoint = points;
            pass.CurrentTierPosition = tier;
            player.Orb.Free = 100;
        });
    }
};

}

TEST_F(OnThePass, FromTheFirstTierToTheLastAndBeyond)
{
    auto& hand = stage->hand;
    hand.Tap("ToSeasonPass");
    hand.Tap("Tips/CloseButton");
    hand.WaitUntilGone("Tips");
    Shoot("shots/pass_begin");
    EXPECT_FALSE(Shows("Ready"));
    hand.Tap("Menu_SeasonPass/HomeButton");
    hand.WaitFor("Menu_Home");

    // Tier 8 begins at 430 points. The other 37 count towards the next tier, which takes 60, and
    // the menu says 37 / 60.
    Reach("SEP1000001", 430 + 37, 8);
    hand.Tap("ToSeasonPass");
    Shoot("shots/pass_eighth_tier");
    EXPECT_TRUE(Says("Menu_SeasonPass").starts_with("ランナーパス 100 いま 8 つぎまで 37 / 60 1つ進む 15 "));
    EXPECT_NE(Says("Menu_SeasonPass").find(" 8 x3 ! x20 x2 9 x10 x3 x20 "), std::string::npos) << "eight wait";
    hand.Expect("37", "PointText");
    hand.Expect("8", "WaitingCount");
    hand.Tap("AllRewardButton");
    hand.WaitFor("RewardDialog");
    Shoot("shots/pass_rewards");
    EXPECT_EQ(Says("RewardDialog"), "受け取った！ x1000 x4 x6 x10 x1 OK");
    hand.Tap("RewardDialog/OKButton");
    hand.WaitUntilGone("RewardDialog");
    // Two rewards of 500 each, which the dialog has added up to x1000.
    EXPECT_EQ(State().CurrentUser.Status.G, 2 * 500);
    EXPECT_FALSE(Shows("WaitingCount"));
    EXPECT_EQ(Says("Menu_SeasonPass").find('!'), std::string::npos);
    EXPECT_TRUE(Says("Menu_SeasonPass").ends_with(" x1 10までいくと、\n風の便り。 (まとめて受け取る)"));

    hand.Tap("RankSkipButton");
    hand.Expect("9", "TierSkipDialog/After");
    EXPECT_FALSE(Shows("OrbShopButton"));
    Shoot("shots/pass_skip");
    // The 110 are the 100 from Reach and the 10 among the rewards just taken. The skip costs 15
    // and leaves 95.
    EXPECT_EQ(Says("TierSkipDialog"), "1つ進む 8 9 15個 持っている数 110個 やめる 進む");
    hand.Tap("TierSkip");
    hand.Expect("9", "TierText");
    EXPECT_EQ(State().CurrentUser.Orb.Free, 100 + 10 - 15);

    // The last tier is reached at 2250, and 450 points lie beyond it.
    Reach("SEP1000001", 2250 + 450, 30);
    hand.Tap("Menu_SeasonPass/HomeButton");
    hand.WaitFor("Menu_Home");
    EXPECT_TRUE(Shows("SeasonPassBadge"));
    hand.Tap("ToSeasonPass");
    hand.WaitFor("RepeatButton");
    Shoot("shots/pass_end");
    hand.Tap("RepeatButton");
    stage->Pass(0.6s);
    EXPECT_EQ(Says("RewardDialog"), "受け取った！ x4000 x50 x2 x8 x12 x2 x1 OK");
    hand.Tap("RewardDialog/OKButton");
    hand.WaitUntilGone("RewardDialog");
    // Of the 450 points beyond the end 400 have been turned into rewards: 2250 + 400 = 2650. The
    // remaining 50 stay on show.
    EXPECT_EQ(State().GetSeasonPassByType(Models::SeasonPassType::Normal)->UserSeasonPass.RepeatPassPoint, 2650);
    hand.Expect("50", "PointText");
}

TEST_F(OnThePass, AnEventHasItsOwn)
{
    auto& hand = stage->hand;
    Reach("SEP2000001", 100, 3);
    stage->Run(MenuTransitionController::Instance().Open("EventPass"));
    hand.WaitFor("Menu_EventPass");
    Shoot("shots/pass_event");
    // Here all 100 points are set against 120, while the season pass counts only those since its
    // last tier. The three marks and the 3 at the end agree: tiers 1 to 3 wait.
    EXPECT_EQ(
        Says("Menu_EventPass"),
        "イベントパス 100 いま 3 100/120 ブースト ¥480 ふつう どなたでも イベント ¥480 1 x5 ! x10 2 x1000 ! x10 3 "
        "x5 ! x1 4 x5 x10 5 x1000 x10 6 x5 x1 7 x5 x10 8 x1000 x10 9 x5 x1 10 x5 x10 11 x1000 x10 12 x5 x1 13 x5 "
        "x10 14 x1000 x10 15 x5 x1 そのあとは\n100ごと x5 (受け取る) まとめて受け取る 3");
    hand.Expect("100/120", "PointText");
    hand.Tap("AllRewardButton");
    hand.Tap("RewardDialog/OKButton");
    hand.WaitUntilGone("RewardDialog");
    EXPECT_EQ(State().CurrentUser.Status.G, 1000);
    EXPECT_EQ(Says("Menu_EventPass").find('!'), std::string::npos);
    EXPECT_TRUE(Says("Menu_EventPass").ends_with(" x1 15までいくと、\n銀のしらべ鈴。 (まとめて受け取る)"));

    // With a boost the next two tiers bring more.
    Reach("SEP2000001", 200, 5);
    // Reach leaves Boostable alone, so it is set separately. Tiers 1 to 3 were taken above, and
    // only 4 and 5 are waiting now.
    Change([](auto& player) { std::ranges::find(player.Passes, "SEP2000001", &UserPass::ID)->Boostable = true; });
    hand.Tap("Menu_EventPass/BackButton");
    hand.WaitFor("Menu_Home");
    stage->Run(MenuTransitionController::Instance().Open("EventPass"));
    hand.Tap("AllRewardButton");
    hand.WaitFor("RewardDialog");
    stage->Pass(0.6s);
    EXPECT_EQ(Says("RewardDialog"), "受け取った！ x10 x1000 OK");
    hand.Tap("RewardDialog/OKButton");
    hand.WaitUntilGone("RewardDialog");
    hand.Tap("BuyEventButton");
    hand.Tap("TransitionButton");
    hand.WaitFor("Menu_Shop");
    hand.Expect("ランナーパス 風の章", "ShopPackView/NameText");
}

TEST_F(OnThePass, WhoHasTooFewOrbsToGoOnIsShownWhereTheyAre)
{
    auto& hand = stage->hand;
    Change([](auto& player) { player.Orb = {}; });
    hand.Tap("ToSeasonPass");
    hand.Tap("Tips/CloseButton");
    hand.WaitUntilGone("Tips");
    // Set in State alone, as the dialog is only read and nothing is bought. 15 is exactly the
    // price, and that is enough.
    State().CurrentUser.Orb.Free = 15;
    hand.Tap("RankSkipButton");
    stage->Pass(0.6s);
    EXPECT_EQ(Says("TierSkipDialog"), "1つ進む 0 1 15個 持っている数 15個 やめる 進む");
    hand.Tap("TierSkipDialog/CancelButton");
    hand.WaitUntilGone("TierSkipDialog");
    State().CurrentUser.Orb.Free = 0;
    hand.Tap("RankSkipButton");
    Shoot("shots/pass_skip_short");
    // With nothing left the dialog adds the way to the shop and shows the button to go on in
    // parentheses, which it didn't with 15.
    EXPECT_EQ(Says("TierSkipDialog"),
              "1つ進む 0 1 15個 持っている数 0個 オーブが足りません。ショップで見る やめる (進む)");
    hand.Tap("TierSkipDialog/OrbShopButton");
    hand.WaitFor("Menu_Shop");
    hand.Expect("オーブ60個", "ShopPackView/NameText");
}

TEST_F(OnThePass, BetweenTwoSeasonsThereIsNothingToBuyAndAWayBack)
{
    auto& hand = stage->hand;
    PlayerPrefsStaticInstance::SetInt(Name(Models::TipsSceneID::SeasonPass), 0);  // its tips were read
    // Both menus must tell of the missing pass in the same words. The name passed to Open is also
    // the end of the menu's node name, which is how the way back is found.
    for (const std::string pass : {"SeasonPass", "EventPass"}) {
        State().SeasonPasses.clear();
        stage->Run(MenuTransitionController::Instance().Open(pass));
        hand.Expect("いま開いているパスはありません。", "Nothing/Words");
        Shoot(("shots/no_" + pass).c_str());
        for (const char* button : {"ActiveSilver", "BuyEventButton", "AllRewardButton"}) EXPECT_FALSE(Shows(button));
        hand.Tap("Menu_" + pass + "/BackButton");
        hand.WaitFor("Menu_Home");
    }
}
