/*
 * Checks what greets a player at home: announcements, login bonus and telop. The tests put rows
 * into the master data or campaigns into the state, then open a window or load the Home scene and
 * tap their way through. How much is shown depends on the player too: TutorialStep::Finish with
 * few cleared quests stands for one who has just begun and is shown less.
 */
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "game/data/master_loader.h"
#include "game/data/models/home.h"
#include "game/home/current_banners.h"
#include "game/home/home_scene_loader.h"
#include "game/home/login_announce_window.h"
#include "game/home/login_bonus_dialog.h"
#include "game/home/telop.h"
#include "tests/home/at_home.h"
#include "tests/support/log_lines.h"

using namespace Orvane;

namespace {

// The default dates hold at the stage's time, so a test gives dates only where they matter.
std::shared_ptr<Models::HomeBannerData> Row(const char* id, int priority, const char* start = "2024-01-01",
                                            const char* end = "2099-01-01")
{
    const auto row = std::make_shared<Models::HomeBannerData>();
    row->ID = id;
    row->BackgroundAsset = "announce_aria";
    row->Priority = priority;
    row->StartDate = DateTime::Parse(start);
    row->EndDate = DateTime::Parse(end);
    return row;
}

// Hands the rows over as one catalogue; the tests count on no other announcements being due
// afterwards.
void SetAnnouncements(std::vector<LoginAnnouncePtr> rows)
{
    const auto master = std::make_shared<Models::LoginAnnounce>();
    master->MasterName = "LANCatalogue";
    master->LoginAnnounces = std::move(rows);
    MasterLoader::UpdateMaster<Models::LoginAnnounce>({master});
}

}

TEST_F(AtHome, OnlyRowsOfNowAreShownAndABrokenOneHidesNoOther)
{
    const LogLines expected;
    // The game's clock shows noon of the first of May.
    SetAnnouncements({Row("third", 2), Row("broken", 0, "2024-06-01", "2024-05-01"),
                      Row("last second", 1, "2024-01-01", "2099-01-01"),
                      Row("over", 0, "2024-01-01", "2024-05-01 11:59:59"), Row("second", 1),
                      Row("later", 0, "2024-05-02")});
    std::string shown;
    // A lower priority comes first. Three rows drop out: "broken" ends before it starts, "over"
    // ended one second before noon, and "later" begins the next day.
    for (const auto& row : DueAnnouncements()) shown += row->ID + ", ";
    EXPECT_EQ(shown, "last second, second, third, ");

    auto missing = Row("missing", 0);
    missing->BackgroundAsset = "nowhere";
    SetAnnouncements({missing, Row("there", 1)});
    State().NeedShowLoginBonus = true;
    // Cleared first, so that only the loading can set it: the row "there" has to get through
    // although the picture of "missing" can't be found.
    State().ExistsLoginAnnounceData = false;
    for (const auto& load : HomeSceneLoader::PreLoadHome()) stage->Run(load);
    EXPECT_TRUE(State().ExistsLoginAnnounceData);
}

TEST_F(AtHome, AnnouncementsGoOnWhereThePlayerLeftThem)
{
    auto linked = Row("B", 2);
    linked->TransitionType = SceneType::Shop;
    SetAnnouncements({Row("A", 1), linked, Row("C", 3)});
    const auto window = stage->World().Find<LoginAnnounceWindow>();
    int completed = 0;
    const auto open = [&] { stage->Run(window->Open([&] { ++completed; })); };

    open();
    stage->hand.Tap("WindowButton");
    stage->hand.Tap("CheckBox");
    stage->hand.Tap("TransitionButton");  // B leads to the shop
    stage->hand.WaitFor("Menu_Shop");
    // Leaving for the shop is no completion: whoever waits for the end of the announcements isn't
    // called yet.
    EXPECT_EQ(completed, 0);
    EXPECT_FALSE(Shows("LoginAnnounceWindow"));

    // A and B have been seen, so only C is left, and the tap on it completes the round.
    open();
    stage->hand.Tap("WindowButton");  // C
    EXPECT_EQ(completed, 1);
    stage->hand.WaitUntilGone("LoginAnnounceWindow");

    // Once all have been seen the round starts over, without B, whose box was ticked.
    open();  // A and C, from the beginning
    stage->hand.Tap("WindowButton");
    EXPECT_EQ(completed, 1);
    stage->hand.Tap("WindowButton");
    EXPECT_EQ(completed, 2);
}

TEST_F(AtHome, WhoHasJustBegunSeesOneAnnouncementAndIsntHeldUpAfterIt)
{
    auto linked = Row("A", 1);
    linked->TransitionType = SceneType::Shop;
    SetAnnouncements({linked, Row("B", 2)});
    State().CurrentUser.Status.TutorialStep = TutorialStep::Finish;
    const auto window = stage->World().Find<LoginAnnounceWindow>();
    int completed = 0;
    const auto open = [&] { stage->Run(window->Open([&] { ++completed; })); };
    open();
    stage->hand.Tap("CheckBox");
    stage->hand.Tap("TransitionButton");
    stage->hand.WaitFor("Menu_Shop");
    EXPECT_EQ(completed, 0);
    open();
    // With nothing left to show, Open completes at once and shows no window; otherwise whatever
    // comes after the announcements would wait for ever.
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(Shows("LoginAnnounceWindow"));
}

TEST_F(AtHome, ALongLoginBonusScrollsToToday)
{
    const auto campaign = std::make_shared<Models::LoginBonusDetail>();
    campaign->ID = "LGB9";
    campaign->BackgroundSpriteName = "loginBonus_bnr_daily.png";
    campaign->LoginBonusReward.resize(14);
    for (auto& day : campaign->LoginBonusReward) day.RewardItemType = ItemType::G;
    campaign->StartDate = DateTime(2024, 1, 1);
    campaign->EndDate = DateTime(2099, 1, 1);
    State().LoginBonus.UserLoginBonus = {{campaign, 10}};
    State().NeedShowLoginBonus = true;
    LoadSceneFile("Home");
    stage->hand.WaitFor("GetRewardDialog");
    stage->hand.Tap("CloseGetRewardDialog");
    const auto gift = stage->World().FindByName("GetRewardDialogIcon")->Get<engine::Rectangle>();
    const auto mailbox = stage->World().FindByName("ToMail")->Get<engine::Rectangle>();
    stage->Pass(0.38s);
    EXPECT_LT((gift->ScreenArea().Center() - mailbox->ScreenArea().Center()).Length(), 40);  // there it waits
    stage->hand.WaitUntilGone("GetRewardDialog");
    EXPECT_NEAR(gift->ScreenArea().Center().x, 375, 1);  // for the next one
    Shoot("login_bonus_long");
    // One frame for each day up to today, the tenth.
    EXPECT_EQ(std::ranges::count_if(stage->World().FindAllByName("ClaimedFrame"), &engine::Entity::IsActive), 10);
    const auto scroll = stage->World().FindByName("RewardScroll")->Get<ScrollView>();
    // The numbers agree with a view of seven days: 14 days leave seven steps, and after six of
    // them days 7 to 13 are in sight, with the tenth in the middle. LeftButton goes back one step.
    EXPECT_NEAR(scroll->HorizontalPosition(), 6 / 7.0, 1e-3);
    stage->hand.Tap("LeftButton");
    EXPECT_NEAR(scroll->HorizontalPosition(), 5 / 7.0, 1e-3);
    stage->hand.Tap("WindowCloseButton");
    stage->hand.WaitUntilGone("LoginBonusDialog");
    // Closing the last campaign clears both the flag and the list, and day 10 is remembered as
    // shown, so that only day 11 may come up again.
    EXPECT_FALSE(State().NeedShowLoginBonus);
    EXPECT_TRUE(State().LoginBonus.UserLoginBonus.empty());
    EXPECT_FALSE(State().LoginBonus.CanShowLoginBonus(*campaign, 10));
    EXPECT_TRUE(State().LoginBonus.CanShowLoginBonus(*campaign, 11));

    // Who has just begun is told of one campaign, all others of each.
    auto later = std::make_shared<Models::LoginBonusDetail>(*campaign);
    later->ID = "LGB8";
    // A higher number comes later, although this campaign stands first in the list below.
    later->Priority = campaign->Priority + 1;
    State().CurrentUser.Status.TutorialStep = TutorialStep::Finish;
    // Two clears still count as having just begun, three don't: only then does a second dialog
    // follow the first.
    for (const int clears : {2, 3}) {
        State().CurrentUser.Quest.QuestRecords["QST1"].ClearCount = clears;
        // Set anew in each round, because showing the campaigns empties the list.
        State().LoginBonus.UserLoginBonus = {{later, 2}, {campaign, 11}};
        State().NeedShowLoginBonus = true;
        LoadSceneFile("Home");
        stage->hand.Tap("CloseGetRewardDialog");
        // Eleven frames belong to the campaign on day 11, so priority decided who came first; the
        // other would show 2.
        EXPECT_EQ(std::ranges::count_if(stage->World().FindAllByName("ClaimedFrame"), &engine::Entity::IsActive), 11);
        stage->hand.Tap("LoginBonusDialog/WindowCloseButton");
        // Leaves time for a second dialog to come up, so that its absence means something.
        stage->Pass(3s);
        EXPECT_EQ(Shows("LoginBonusDialog"), clears == 3);
    }
}

TEST(Telop, TellsItsEndOnceAndNeverAfterStop)
{
    TestStage stage;
    const auto telop = stage.Clone<Telop>("Home/Telop");
    int ended = 0;
    telop->OnCompleteAction().Subscribe([&](Unit) { ++ended; }).AddTo(stage);
    stage.Run(telop->PlayTelop());
    // A second run beside the first would tell its end as well and make the count 2.
    stage.Run(telop->PlayTelop());  // on its way already
    stage.Pass(5s);
    EXPECT_EQ(ended, 1);
    stage.Run(telop->PlayTelop());
    telop->Stop();
    // The same five seconds in which the first run came to its end, so a stopped one would have
    // told by now.
    stage.Pass(5s);
    EXPECT_EQ(ended, 1);
}
