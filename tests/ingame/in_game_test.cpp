/*
 * Plays whole runs alone and checks their end, their sounds and displays, and how they are
 * reported. The fixture sets off and comes back; the tests step in through the events of the run,
 * by refilling the life after each blow or by troubling the services. What counts in the end is
 * read from the result and from the user's quest records.
 */
#include "game/ingame/in_game.h"

#include "engine/ui/label.h"
#include "game/player/player_controller.h"
#include "game/run/stage_timer.h"
#include "game/sound/sound_player.h"
#include "tests/ingame/in_a_run.h"

using namespace Orvane;

TEST_F(InARun, EndsWithItsResultHoweverItEnds)
{
    // Each way to fail has its own negative number in place of a clear time.
    const struct {
        const char* how;
        std::function<void()> end;
        int time;
    } ends[] = {
        {"all fell", [] { Run().Events.DamageEvent.OnNext({.Damage = 10'000'000}); }, -1},
        {"no time was left", [] { Run().StageTimer().SetupTimer(0.5f, true); }, -2},
        {"given up",
         [this] {
             // The pause has to begin before the elapsed time is noted, or the comparison would
             // include time that still ran.
             stage->hand.Press("escape");
             const float before = Run().ElapsedTime();
             stage->Pass(1s);
             EXPECT_EQ(Run().ElapsedTime(), before);  // alone, time stands still
             stage->hand.Tap("GiveUpButton");
             stage->hand.Tap("MessageBox/Yes");
         },
         -3},
    };
    OpenDeckFor("QST1001001");
    // The quest is chosen once; each attempt comes back to the menu and opens the deck again for
    // the next.
    for (const auto& [how, end, time] : ends) {
        SCOPED_TRACE(how);
        SetOff();
        end();
        EXPECT_FALSE(Result().IsClear);
        EXPECT_EQ(Result().ClearTime, time);
        EXPECT_EQ(Result().Participants.size(), 1u);
        // Giving up happens in a pause, which must not outlast the run.
        EXPECT_EQ(Time().scale, 1);
        GoBackTo("Menu_Quest");
        OpenDeck();
    }
    SetOff();
    Run().Events.DamageEvent.Subscribe([](const auto&) { Run().Hp.Set(Run().MaxHp.Value()); }).AddTo(Run());
    EXPECT_TRUE(Result().IsClear);
    // Anything from 85 to 115 passes.
    EXPECT_NEAR(Result().ClearTime, 100, 15);
    EXPECT_NEAR(State().CurrentUser.Quest.QuestRecords["QST1001001"].BestClearTime, Result().ClearTime, 1);
    EXPECT_EQ(State().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount, 1);
}

// One tune at a time: the bell rings alone, and the music begins as the party does. Then a blow is heard as it is seen.
TEST_F(InARun, BeginsWithTheBellAndHasEachEffectAtHand)
{
    OpenDeckFor("QST1001001");
    stage->hand.Tap("MatchmakingStart");
    auto& sounds = SoundPlayer::Instance();
    const auto bell = [&sounds] { return sounds.IsPlayingBGM("jingle_quest_start"); };
    // Goes frame by frame to catch the start of the bell. The limit of 3600 frames lets a missing
    // bell fail below instead of waiting forever.
    for (int frames = 0; !bell() && frames < 3600; ++frames) stage->Frame();
    ASSERT_TRUE(bell());
    stage->Pass(0.7s);
    EXPECT_FALSE(sounds.IsPlayingBGM("bgm_prairie"));
    while (!Run().WasRunning.Value()) stage->Frame();
    // The music is asked for after one more frame, as it begins with the party and not before.
    stage->Frame();
    EXPECT_TRUE(sounds.IsPlayingBGM("bgm_prairie"));

    const auto shown = [&](const char* name) { return stage->World().FindByName(name)->Get<engine::Label>()->Text(); };
    EXPECT_EQ(shown("TimeLimit"), "05:00");
    Run().Events.SkillEvent.OnNext();
    EXPECT_FALSE(Run().MyPlayer()->IsUsingSkill()) << "it isn't charged yet";
    // The drop and the count are two events; the display follows both with a delay, so it shows 0
    // at first and 5 a second later.
    Run().Tallies.OnMyDrop.OnNext({"coin", ItemType::NormalCoin, 5});
    Run().Events.CountUpDownCoinEvent.OnNext(5);
    EXPECT_EQ(shown("CoinCount"), "0");  // they are on their way
    stage->Pass(1s);
    EXPECT_EQ(shown("CoinCount"), "5");
    for (const char* effect : {"se_character_common_action_hit_magic_03", "SE_Ingame_Rush_Tap", "se_ui_timecount"}) {
        sounds.PlaySFX(effect);
        EXPECT_TRUE(sounds.IsPlayingSFX(effect)) << effect;
    }
}

// The server has counted the run, but none of its replies comes through. The player may try again as often as he likes.
TEST_F(InARun, IsReportedUntilTheReplyArrivesAndCountsOnce)
{
    OpenDeckFor("QST1001001");
    SetOff();
    Run().Events.DamageEvent.Subscribe([](const auto&) { Run().Hp.Set(Run().MaxHp.Value()); }).AddTo(Run());
    auto& hand = stage->hand;
    while (!Run().IsAllCompleted.Value()) stage->Pass(1s);
    // Set only after the victory, so that the run itself isn't disturbed and just its report
    // remains without a reply.
    services->Trouble.Delay = 1e6;
    for (int attempt = 0; attempt < 2; ++attempt) {
        hand.WaitFor("MessageBox/Yes", 600);
        hand.Expect("もう一度、送りますか", "MessageBox/Message");
        // The first repetition fails like the report itself. Before the second, the delay is taken
        // away, and it must be gone before the tap that sends.
        if (attempt == 1) services->Trouble.Delay = 0;
        hand.Tap("MessageBox/Yes");
    }
    EXPECT_TRUE(Result().IsClear);
    EXPECT_FALSE(Result().Respond.QuestResult.NormalRewards.empty());
    // The run was reported again and again, yet it counts as one.
    EXPECT_EQ(State().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount, 1);
}

TEST_F(InARun, IsReportedThoughItsRoomIsLostAfterTheVictory)
{
    OpenDeckFor("QST1001001");
    SetOff();
    Run().Events.DamageEvent.Subscribe([](const auto&) { Run().Hp.Set(Run().MaxHp.Value()); }).AddTo(Run());
    while (!Run().IsAllCompleted.Value()) stage->Pass(1s);
    // The room goes only after everything is completed. He is led to the title without seeing a
    // result, so the record alone shows that the report arrived.
    SessionManager::Instance().Client().Disconnect();
    Read("通信が切断されました");
    stage->hand.WaitFor("TapToStart", 20);
    EXPECT_EQ(State().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount, 1);
}

// Each kind counts and ends in its own way; whoever isn't beaten comes back from all of them with a result.
class EachKindOfQuest : public InARun, public testing::WithParamInterface<const char*> {};

// Refilled life and a boss who falls at once bring each kind to its end, whatever it counts on the
// way.
TEST_P(EachKindOfQuest, LeadsToItsResult)
{
    OpenDeckFor(GetParam());
    SetOff();
    BeUnbeatable();
    EXPECT_TRUE(Result().IsClear);
    EXPECT_EQ(Result().Quest->ID, GetParam());
    GoBackTo("Menu_Quest");
}
INSTANTIATE_TEST_SUITE_P(All, EachKindOfQuest, testing::Values("QST3001001", "QST6001001", "QST6002001"));
