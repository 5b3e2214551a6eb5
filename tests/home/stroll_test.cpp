/*
 * Watches the party that strolls behind the home screen: how the run goes on or begins anew, how a
 * runner finds back to his lane, and what gifts wait after a time away. Progress is read as the
 * mileage of the one RunCoordinator, so a smaller figure than before means a new run. Tests that
 * need a long absence change the service's player through AwayFor().
 */
#include "game/home/course/home_course_editor.h"

#include "game/home/course/player_auto_play.h"
#include "game/player/character.h"
#include "game/player/player_actions.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "tests/home/at_home.h"
#include "tests/service/change_player.h"

using namespace Orvane;

namespace {

struct Stroll : AtHome {
    Stroll() : AtHome(true) {}

    Ref<HomeCourseEditor> Course() { return stage->World().Find<HomeCourseEditor>(); }
    float Way() { return RunCoordinator::Instance().Mileage(); }
    void AwayFor(int hours)
    {
        // Moving the last reward back makes the service believe that the hours have passed. The
        // level is set to 5 in the service and in the client's state alike, so that the two don't
        // disagree.
        ChangePlayer(folder, State().CurrentUser.UserID(), [hours](service::Player& player) {
            auto& last = player.HomeStage.LastRewardAcquisitionTime;
            last = last.AddHours(-hours);
            player.Status.LV = State().CurrentUser.Status.LV = 5;
        });
    }
};

}

TEST_F(Stroll, GoesOnWhileHomeIsSeenAndBeginsAnewWithAnotherParty)
{
    // The lines below use Course() without asking again, so the test has to stop here if there is
    // none.
    ASSERT_TRUE(Course() && Course()->IsCurrent());
    const auto before = Way();
    stage->Pass(2s);
    EXPECT_GT(Way(), before + 15);

    GoAndComeBack();
    const auto gone = Way();
    EXPECT_GT(gone, before);  // the same one
    stage->Pass(1s);
    EXPECT_GT(Way(), gone + 5);
    auto& party = State().Parties.at(0).IDs;
    std::swap(party[0], party[1]);
    GoAndComeBack();
    stage->Pass(1s);
    // The old run had passed before + 15 long ago, so a figure below that can only come from a new
    // one.
    EXPECT_LT(Way(), before + 15);
    EXPECT_EQ(Course()->Players().at(0)->CenterCharacter().Self().Name(), party[0]);
}

TEST_F(Stroll, WhoDodgesOrGrabsACoinComesBackToHisLane)
{
    const auto runner = Course()->Players().at(1);
    const auto himself = runner->Get<PlayerAutoPlay>();
    himself->OnHitToEnemy();  // from now on no coin leads him elsewhere
    stage->Pass(0.4s);
    // The runner has to be off lane 1 first, or his coming back would prove nothing. If he is
    // elsewhere already, he is left alone.
    if (runner->CurrentLaneIndex() == 1) runner->Actions().ChangeLaneRight(0);
    stage->Pass(0.4s);
    EXPECT_NE(runner->CurrentLaneIndex(), 1);
    EXPECT_TRUE(himself->IsInAction());
    stage->Pass(0.3s);
    EXPECT_FALSE(himself->IsInAction());
    // He gets up to 40 tries of 0.25 s, ten seconds in all, since the moment of his return is not
    // fixed.
    for (int tries = 0; tries < 40 && runner->CurrentLaneIndex() != 1; ++tries) stage->Pass(0.25s);
    EXPECT_EQ(runner->CurrentLaneIndex(), 1);
}

TEST(AutoPlay, LetsMoreCoinsPassTheHigherThePlayersLevel)
{
    // The levels stand on both sides of a step: 19 gives 40 and 20 gives 50, 59 gives 60 and 60
    // gives 70. Levels 99 and 150 share 90, so the rate no longer grows there.
    const struct {
        int level;
        float coin;
    } cases[] = {{1, 40}, {19, 40}, {20, 50}, {59, 60}, {60, 70}, {99, 90}, {150, 90}};
    for (const auto& one : cases) EXPECT_EQ(PlayerAutoPlay::RatesOf(one.level).Coin, one.coin) << one.level;
}

TEST_F(Stroll, BeginsAnewWhenItsTimeIsOver)
{
    stage->Pass(3s);
    // Cuts the time left to 0.1 s, so the stage ends within the next two seconds.
    RunCoordinator::Instance().StageTimer().SetupTimer(0.1f, true);
    stage->Pass(2s);
    EXPECT_TRUE(Course()->IsCurrent());
    const auto way = Way();
    EXPECT_LT(way, 60);
    stage->Pass(1s);
    EXPECT_GT(Way(), way);
}

TEST_F(Stroll, TheGiftsOfANightWaitAndAnotherPlaceIsShown)
{
    AwayFor(8);
    auto& hand = stage->hand;
    hand.Tap("ReceiveButton");
    hand.WaitFor("RewardResultDialog");
    Shoot("home-gifts");
    EXPECT_TRUE(Says("RewardResultDialog").starts_with("おみやげ！ x28"));  // hundred, and what was found on the way
    // The text is kept now because the dialog is gone by the time it is compared with the player's
    // G.
    const auto gifts = Says("RewardResultDialog");
    hand.Tap("RewardResultDialog/OKButton");
    hand.WaitUntilGone("RewardResultDialog");
    EXPECT_TRUE(gifts.starts_with("おみやげ！ x" + std::to_string(State().CurrentUser.Status.G) + " ")) << gifts;
    EXPECT_GE(State().CurrentUser.Status.G, 2800);
    EXPECT_NE(Says("Menu_Home").find(" 7:59:"), std::string::npos) << "until there are as many again";

    hand.Tap("ChangeStage");
    Shoot("home-stages");
    EXPECT_EQ(Says("StageListDialog"),
              "散歩の行き先 赤れんがの雲町 煙突の上を走っても、怒られない町。 朝もやの丘 "
              "コインがよく落ちる、はじまりの丘。 星ふり灯台 プレイヤーLv10で解放");
    // At level 5, set by AwayFor(), this place can be chosen, while the last in the list still
    // asks for level 10.
    hand.Tap("HST1000002/StageButton");
    hand.WaitUntilGone("StageListDialog");
    stage->Pass(3s);
    EXPECT_EQ(State().CurrentUser.HomeStage.SelectedStageID, "HST1000002");
    EXPECT_TRUE(Course()->IsCurrent());
    Shoot("home-volcano");
    hand.Tap("RewardResultDialog/OKButton");  // what he had found where he was
    hand.WaitUntilGone("RewardResultDialog");
    hand.Tap("ChangeStage");
    stage->Pass(0.6s);
    EXPECT_TRUE(Shows("HST1000002/Selected"));
    EXPECT_FALSE(Shows("HST1000001/Selected"));
}
