/*
 * Plays the gacha from the home screen to the results and back by tapping named nodes, and
 * compares the words on screen and the player's state on the way. AtTheGacha knows the way in and
 * past the presentation, and WithAFullPurse adds a purse and a whole draw. Steps build on each
 * other: orbs, points and NEW marks at one stop come from the draws and visits before it. The
 * tests at the end need no screen and check how doubles are marked and results ordered.
 */
#include "engine/ui/label.h"
#include "game/shop/gacha/gacha_draws.h"
#include "game/shop/gacha/gacha_result_dialog.h"
#include "game/sound/sound_player.h"
#include "service/game/player.h"
#include "tests/home/at_home.h"
#include "tools/journey/habits.h"

using namespace Orvane;

namespace {

class AtTheGacha : public AtHome {
protected:
    AtTheGacha() = default;
    // WithAFullPurse passes true, as it opens services.sqlite in the test's folder itself.
    explicit AtTheGacha(bool areServicesKept) : AtHome(areServicesKept) {}
    void Open()
    {
        stage->hand.Tap("OpenToGacha");
        stage->hand.WaitFor("Menu_Gacha");
        stage->hand.WaitUntilGone("RaycastBlock");
    }
    void Skip()
    {
        // Somebody rare who is new comes all the same.
        tools::TapUntil(stage->hand, "ResultSkipButton", "GachaResultDialog/BackButton", 20);
    }
};

// A ticket for ten, 700 orbs of which 300 are paid for.
struct WithAFullPurse : AtTheGacha {
    WithAFullPurse() : AtTheGacha(true)
    {
        service::Database database(folder.path + "/services.sqlite");
        service::PlayerStore players(database);
        auto player = players.Load(State().CurrentUser.UserID());
        // Each of these chained assignments gives the stored player and the one in State the same
        // value, so the two agree before the first draw.
        player->Orb = State().CurrentUser.Orb = {.Paid = 300, .Bonus = 0, .Free = 400};
        player->GachaTickets = State().CurrentUser.GachaTickets = {{"ITM5000002", 1}};
        players.Save(*player);
    }

    // Expects the confirm dialog to be open and ends on the results. As RollAgain leads to that
    // dialog too, Draw can follow it directly.
    void Draw()
    {
        stage->hand.Tap("DrawButton");
        stage->hand.Tap("GachaDoor/SkipButton");
        stage->Pass(0.5s);
        Skip();
    }
    // The ID has to be set before the scene opens, for it decides which gacha is shown first. Open
    // starts from home, so the player must be there.
    void Select(const std::string& gacha)
    {
        State().SceneParameter.SetTransitionData(SceneType::Gacha, gacha);
        Open();
    }
};

}

TEST_F(AtTheGacha, FromHomeThroughADrawAndBack)
{
    auto& hand = stage->hand;
    Open();
    Shoot("shots/gacha_menu");
    // The number behind the title is what the player has in orbs, here none. The gacha being shown
    // has lost its NEW, the other three still have theirs.
    EXPECT_EQ(Says("Menu_Gacha"),
              "ガチャ 0 ようこそガチャ 6日23時間 カリヨのアリア NEW はじまりの鐘ガチャ NEW 金の鐘ガチャ NEW 6日23時間 "
              "ようこそガチャ 出現率 くわしく 交換 無料で10回 SR以上1体確定!!");
    hand.Tap("FreeTenRollButton");
    Shoot("shots/gacha_confirm_free");
    EXPECT_EQ(Says("GachaConfirmDialog"),
              "ガチャを引く ようこそガチャ 無料10回ガチャ 0円。ほんとうに。 引ける回数 1回 "
              "はじめの7日間に1度だけ、無料で10回。\n新しい仲間が先に来る。最後の1人はSR以上。 "
              "※実行を押した後のキャンセルはできません。 "
              "やめる 実行");
    hand.Tap("DrawButton");
    hand.Tap("GachaDoor/SkipButton");
    hand.WaitFor("Greeting");
    hand.Wait(0.3);
    EXPECT_TRUE(SoundPlayer::Instance().IsPlayingVoice());
    hand.WaitFor("EndButton");
    Shoot("shots/gacha_new");
    hand.Tap("EndButton");
    EXPECT_FALSE(SoundPlayer::Instance().IsPlayingVoice());  // who is waved away stops talking
    Skip();
    Shoot("shots/gacha_result");
    EXPECT_EQ(stage->World().FindAll<GachaResultIcon>().size(), 10u);
    // This free draw can be made only once, so there is nothing to repeat.
    EXPECT_FALSE(Shows("RollAgain"));

    // A hasty tap doesn't send a rare one away unseen.
    const auto window = stage->World().Find<NewCharacterDialogDetail>(true);
    for (const bool isRare : {false, true}) {
        window->Introduce(isRare ? "CHR2070003" : "CHR1072001").Subscribe().AddTo(stage->life);
        // For the common one the button is there at once, for the rare one it is held back at
        // first. After the tap it is gone in both cases.
        EXPECT_EQ(Shows("EndButton"), !isRare);
        hand.Tap("EndButton");
        EXPECT_FALSE(Shows("EndButton"));
    }

    hand.Tap("GachaResultDialog/BackButton");
    EXPECT_FALSE(GachaDraws::Unanswered());

    // The free one is gone with its gacha; the next costs orbs.
    hand.Expect("カリヨのアリア", "GachaName");
    hand.Expect("SR以上1体確定!!", "TenRollGuarantee/GuaranteeText");
    EXPECT_FALSE(Shows("OneRollGuarantee"));  // four of five who come alone are R
    Shoot("shots/gacha_aria");
    EXPECT_EQ(Says("Menu_Gacha"),
              "ガチャ 0 カリヨのアリア はじまりの鐘ガチャ NEW 金の鐘ガチャ NEW カリヨのアリア 出現率 くわしく 交換 "
              "鐘の音ポイント 0 1回 30 10回 300 SR以上1体確定!!");
    hand.Tap("GachaRateButton");
    hand.WaitFor("GachaRateRow");
    Shoot("shots/gacha_rates");
    // The shares add up: SSR 0.5 + 0.5 + 1.5 + 0.5 = 3, SR 4 x 4.5 = 18, R 4 x 19.75 = 79,
    // together 100.
    EXPECT_EQ(Says("GachaRateDialog"),
              "出現率 1〜9回目 10回目 SSR 全体 3.000% SSR ミナワ 0.500% SSR センネ 0.500% SSR カリヨ 1.500% SSR クロハ "
              "0.500% SR 全体 18.000% SR ツタナ 4.500% SR ヒュルル 4.500% SR ヒダマ 4.500% SR ヨイネ 4.500% R 全体 "
              "79.000% R シトト 19.750% R フクレ 19.750% R コケモ 19.750% R チリリ 19.750% "
              "大鐘楼の歌い手カリヨが出やすい。\n10回まとめて引くと、最後の1人はSR以上。");
    hand.Tap("GachaRateDialog/CloseButton");
    hand.WaitUntilGone("GachaRateDialog");
    hand.Tap("DetailButton");
    hand.WaitFor("GachaDetailDialog");
    Shoot("shots/gacha_detail");
    hand.Tap("GachaDetailDialog/CloseButton");
    hand.WaitUntilGone("GachaDetailDialog");

    hand.Tap("OneRollButton");
    hand.Expect("30", "NeededOrb");
    hand.Expect("※オーブが不足しています。", "PurchaseComfirmText");
    Shoot("shots/gacha_confirm");
    // With 0 orbs for a price of 30 no draw is possible, and the dialog offers the way to the shop
    // in place of the button that draws.
    EXPECT_EQ(Says("GachaConfirmDialog"),
              "ガチャを引く カリヨのアリア 1回ガチャ 必要 30 持っている数 0 引ける回数 0回 "
              "大鐘楼の歌い手カリヨが出やすい。\n10回まとめて引くと、最後の1人はSR以上。 ※オーブが不足しています。 "
              "法律に基づく表記 やめる ショップへ");
    hand.Tap("GachaConfirmDialog/CancelButton");
    hand.WaitUntilGone("GachaConfirmDialog");
    hand.Tap("Menu_Gacha/HomeButton");
    hand.WaitFor("Menu_Home");
    EXPECT_TRUE(Shows("PartyBadge"));  // the new ones would like to run
}

TEST_F(WithAFullPurse, EachDrawTakesItsPriceAndMayFollowFromTheResults)
{
    auto& hand = stage->hand;
    Select("GAH002");
    hand.Tap("TenRollButton");
    Draw();
    // A used up ticket may be gone or remain with a count of 0; both are right. The orbs are
    // untouched, as the 670 after the next draw shows.
    EXPECT_TRUE(State().CurrentUser.GachaTickets.empty() || State().CurrentUser.GachaTickets[0].Count == 0);
    EXPECT_FALSE(Shows("RollAgain"));  // it was the last ticket
    hand.Tap("GachaResultDialog/BackButton");

    hand.Tap("OneRollButton");
    Draw();
    hand.Expect("30", "RollCost");
    hand.Tap("RollAgain");
    // 700 less the 30 of the first single draw. The second one leaves 640.
    hand.Expect("670", "OwnedOrb");
    Shoot("shots/gacha_again");
    Draw();
    EXPECT_EQ(State().CurrentUser.Orb.Total(), 640);
    EXPECT_EQ(stage->World().FindAll<GachaResultIcon>().size(), 1u);
    hand.Tap("GachaResultDialog/BackButton");
    Shoot("shots/gacha_after");
    // The 12 points are one for each draw so far: ten with the ticket and two single ones.
    EXPECT_EQ(
        Says("Menu_Gacha"),
        "ガチャ 640 ようこそガチャ 6日23時間 NEW カリヨのアリア はじまりの鐘ガチャ NEW 金の鐘ガチャ NEW カリヨのアリア "
        "出現率 くわしく 交換 鐘の音ポイント 12 1回 30 10回 300 SR以上1体確定!!");
    hand.Tap("Menu_Gacha/HomeButton");
    hand.WaitFor("Menu_Home");
    hand.WaitUntilGone("RaycastBlock");

    Select("GAH003");
    EXPECT_TRUE(Shows("TenRollPaidOrb"));
    Shoot("shots/gacha_paid");
    hand.Tap("TenRollButton");
    Shoot("shots/gacha_confirm_paid");
    // This gacha takes paid orbs alone. The dialog therefore counts 300 and not all 640: the two
    // single draws were taken from the free ones, of which 340 are left.
    EXPECT_EQ(Says("GachaConfirmDialog"),
              "ガチャを引く 金の鐘ガチャ 10回ガチャ 有償 必要 300 持っている数 300 引ける回数 1回 "
              "有償オーブで1度だけ。\n10人のうち、最後の1人はかならずSSR。 ※実行を押した後のキャンセルはできません。 "
              "法律に基づく表記 やめる 実行");
    EXPECT_TRUE(Shows("PaidOrbSign"));
    Draw();
    EXPECT_EQ(State().CurrentUser.Orb.Paid, 0);
    hand.Tap("GachaResultDialog/BackButton");
    stage->Pass(0.6s);
    // The paid gacha allowed one draw and has left the list, so the menu shows the first one
    // again. 640 - 300 leaves 340.
    EXPECT_EQ(
        Says("Menu_Gacha"),
        "ガチャ 340 ようこそガチャ 6日23時間 カリヨのアリア はじまりの鐘ガチャ NEW 6日23時間 ようこそガチャ 出現率 "
        "くわしく 交換 無料で10回 SR以上1体確定!!");
}

// The draw is asked for outside the gacha scene, so its result arrives without being shown.
// Opening the scene then has to present that draw.
TEST_F(AtTheGacha, ADrawWhoseAnswerWasLostIsShownWhenThePlayerComesBack)
{
    const auto& offered = State().GachaDatas;
    const auto free = std::ranges::find(offered, "GAH001", [](const auto& gacha) { return gacha->GachaMaster->ID; });
    // Taken before the draw, so that the one drawn can't already be among them.
    const auto before = State().GetUserCharacters();
    const auto asked = GachaDraws::Make(**free, {GachaCostType::Free, GachaDrawType::One});
    std::vector<std::string> drawn;
    GachaDraws::Ask(asked).Subscribe([&](const auto& result) { drawn = result.Draw; }).AddTo(stage->life);
    stage->Pass(1s);
    ASSERT_EQ(drawn.size(), 1u);

    Open();  // nobody has seen what came of it
    stage->hand.Tap("GachaDoor/SkipButton");
    Skip();
    EXPECT_EQ(stage->World().FindAll<GachaResultIcon>().size(), 1u);
    const bool isNew = std::ranges::count(before, drawn[0], [](const auto& one) { return one->ID; }) == 0;
    EXPECT_EQ(Shows("NewImage"), isNew);
    // Still 1: showing the lost draw has not drawn again.
    EXPECT_EQ(State().CurrentUser.Gacha.DrawCounts.Draw1FreeCount.at("GAH001"), 1);
    EXPECT_FALSE(GachaDraws::Unanswered());
}

// A is drawn three times and listed twice as a double, so its first coming is new and the other
// two are not. B is listed as often as it was drawn and is a double at once.
TEST(GachaDuplicates, WhoComesTwiceIsNewOnce)
{
    Server::DrawResult result;
    result.Draw = {"A", "B", "A", "A"};
    result.Duplicate = {"B", "A", "A"};
    EXPECT_EQ(GachaDraws::IsDuplicate(result), (std::vector<bool>{false, true, true, true}));
}

TEST(GachaDuplicates, TheRarestWhoIsNewComesLast)
{
    // In the first case CHR3a is the rarest new one and goes last, while the rest keep their
    // order. In the second CHR3a comes twice and is passed over for CHR2a. In the third nobody is
    // new, and nothing moves.
    struct {
        std::vector<std::string> drawn, known, shown;
    } const cases[] = {
        {{"CHR2a", "CHR3a", "CHR1a", "CHR2b"}, {"CHR1a"}, {"CHR2a", "CHR1a", "CHR2b", "CHR3a"}},
        {{"CHR3a", "CHR2a", "CHR3a"}, {"CHR3a"}, {"CHR3a", "CHR3a", "CHR2a"}},  // else the first would be the double
        {{"CHR1a", "CHR1b"}, {"CHR1a", "CHR1b"}, {"CHR1a", "CHR1b"}}};
    for (const auto& [drawn, known, shown] : cases) {
        Server::DrawResult result;
        result.Draw = drawn;
        result.Duplicate = known;
        GachaDraws::PutBestLast(result);
        EXPECT_EQ(result.Draw, shown);
    }
}
