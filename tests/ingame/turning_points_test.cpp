/*
 * Drives real runs up to the moments where a boss fight turns: his entrance, his anger, a rush,
 * his fall and the result. The tests reach these moments by playing until something appears on the
 * screen, or shorten the way by sending events and forcing damage. They then check what he says,
 * what is seen and heard, and how long it takes. Much depends on the time between two steps,
 * because his words are held back while something else has the player's attention.
 */
#include "engine/input/input.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/environment.h"
#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_sprite.h"
#include "engine/ui/display.h"
#include "engine/ui/label.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/met_bosses.h"
#include "game/player/player_controller.h"
#include "game/quest/quest_helper.h"
#include "game/run/lane_movement.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"
#include "tests/ingame/in_a_run.h"

using namespace Orvane;

namespace {

class AtATurningPoint : public InARun {
protected:
    // The speech bubble must exist in the world already. An empty text is how the tests below tell
    // that he has said nothing yet.
    std::string Says()
    {
        return stage->World().FindByName("BossSpeech")->Find("Bubble/Words")->Get<engine::Label>()->Text();
    }
};

}

TEST_F(AtATurningPoint, ABossEntersWithHisNameAndFirstWordsAndBringsHisLight)
{
    SetOffOn("STG1000001");
    const auto sky = engine::Environment::Current().Sky;
    // Each hit fills the life up again, so the party reaches the boss however badly it runs.
    Run().Events.DamageEvent.Subscribe([](const auto&) { Run().Hp.Set(Run().MaxHp.Value()); }).AddTo(Run());
    auto& hand = stage->hand;
    const auto isSeen = [] {
        const auto boss = EnemyManager::Instance().Target.Value();
        return boss && boss->Self().GetInChildren<engine::WorldFigure>(true)->IsVisible;
    };
    // At most 200 s of the run. If the banner hasn't come by then, the wait below fails.
    for (int tenths = 0; tenths < 2000 && !Run().IsShowBossStartUI().Value(); ++tenths) {
        if (isSeen()) stage->Frame();  // in the white light of his entrance, which begins with the next one
        // Holds in every step: the boss can be the target for a long time, yet his figure is
        // visible just when the banner is up.
        ASSERT_EQ(isSeen(), Run().IsShowBossStartUI().Value());  // though he is there long before
        stage->Pass(0.1s);
    }
    hand.WaitFor("BossStartUIs/Water/Plate");
    stage->Pass(0.1s);
    hand.Expect("ドンヨリ", "BossStartUIs/Water/Plate/NameText");
    hand.Expect("晴れるなら、帰ってくれ。", "BossStartUIs/Water/Bubble/Words");
    EXPECT_TRUE(Run().IsShowBossStartUI().Value());
    const auto isHeard = [](const char* voice) { return SoundPlayer::Instance().IsPlayingVoice(voice); };
    // The voice may start some frames after the banner, so it gets up to 60 of them.
    for (int i = 0; i < 60 && !isHeard("voice_9001001_start"); ++i) stage->Frame();
    EXPECT_TRUE(isHeard("voice_9001001_start"));
    // The old sky stays during the banner and has to be another one when the fight begins.
    EXPECT_EQ(engine::Environment::Current().Sky, sky);
    hand.WaitFor("BossUI/BossName", 20);
    EXPECT_FALSE(Run().IsShowBossStartUI().Value());
    EXPECT_TRUE(Run().IsBossBattle.Value());
    EXPECT_NE(engine::Environment::Current().Sky, sky);
    EXPECT_TRUE(isSeen());
    stage->Pass(1s);
    hand.Tap("Display/Clock");  // nothing white lies above it any more
    hand.WaitFor("PauseMenu");
    hand.Tap("PauseMenu/GoOnButton");
    const auto boss = EnemyManager::Instance().Target.Value();
    // Damage as great as his full life fells him at one blow, whatever he has lost before.
    boss->ForceDamage(boss->GetMaxHP());
    for (int i = 0; i < 60 && !isHeard("voice_9001001_defeat"); ++i) stage->Frame();
    EXPECT_TRUE(isHeard("voice_9001001_defeat"));
}

TEST_F(AtATurningPoint, WhoHasMetABossIsSoonInTheFight)
{
    SetOffOn("STG1000001");
    // Has to come before the boss does, since the run decides on the short entrance by what is
    // remembered.
    RememberMeeting(*QuestHelper::BossesOf(*State().SelectedQuest).front());
    Run().Events.DamageEvent.Subscribe([](const auto&) { Run().Hp.Set(Run().MaxHp.Value()); }).AddTo(Run());
    double atTheDoor = 0;
    Run().Events.OpenDoreEvent.Subscribe([&](const auto&) { atTheDoor = engine::Time().real; }).AddTo(Run());
    stage->hand.WaitFor("BossUI/BossName", 200);
    // If the door never opened, the time would still be 0 and the difference below would mean
    // nothing.
    ASSERT_GT(atTheDoor, 0);
    EXPECT_LT(engine::Time().real - atTheDoor, 3.8);  // it is twice as much for whoever sees him first
}

TEST_F(AtATurningPoint, WhoHasMetABossTapsHisBannerAway)
{
    SetOffOn("STG1000001");
    RememberMeeting(*QuestHelper::BossesOf(*State().SelectedQuest).front());
    Run().Events.DamageEvent.Subscribe([](const auto&) { Run().Hp.Set(Run().MaxHp.Value()); }).AddTo(Run());
    stage->hand.WaitFor("BossStartUIs/Water/Plate", 200);
    const double shown = engine::Time().real;
    auto& input = engine::Input::Current();
    // An ordinary short tap on the screen, not on a button. Its 0.1 s are part of the 0.8 s
    // allowed below.
    input.Press(0, {300, 600});
    stage->Pass(0.1s);
    input.Release(0, {300, 600});
    stage->hand.WaitFor("BossUI/BossName", 20);
    EXPECT_LT(engine::Time().real - shown, 0.8);
}

TEST_F(AtATurningPoint, AnAngryBossLetsTheNameOfASkillBeReadFirst)
{
    MeetABoss();
    stage->Pass(1s);
    Run().Events.ActivateSkillEvent.OnNext();
    stage->Pass(0.3s);
    // The anger comes 0.3 s after the skill. At 0.6 s he must still be silent, and at 1.6 s he has
    // spoken.
    Run().Events.AngerValueUpdateEvent.OnNext(1);
    stage->Pass(0.3s);
    EXPECT_EQ(Says(), "");
    stage->Pass(1s);
    EXPECT_EQ(Says(), "おれの、\nふとんだ！");
}

// The trick that he still plays has words of its own.
TEST_F(AtATurningPoint, AnAngryBossSaysSoWhenHeBeginsToRage)
{
    MeetABoss();
    const auto he = EnemyManager::Instance().Target.Value()->Get<BossCustomizableBehaviour>();
    // While he accepts no action his anger has to wait. Three seconds of silence show that it is
    // held back, and the words afterwards that it isn't lost.
    he->ChangeAcceptableAction(false);
    Run().Events.OfferedEvent.OnNext(-100);  // so many scents would calm him
    stage->Pass(3s);
    EXPECT_EQ(Says(), "");
    he->ChangeAcceptableAction(true);
    stage->Pass(1s);
    EXPECT_EQ(he->CurrentState().Value(), BehaviourState::Anger);
    EXPECT_EQ(Says(), "おれの、\nふとんだ！");
}

TEST_F(AtATurningPoint, ABossWhoLosesHisTemperInARushSaysSoAfterIt)
{
    MeetABoss();
    stage->Pass(1s);
    // This lock stands for the rush here. Taking it away below is what counts as the end.
    Run().PlayerControlForbid(RunHolder::Rush, true);
    Run().Events.AngerValueUpdateEvent.OnNext(1);
    stage->Pass(3s);
    EXPECT_EQ(Says(), "");
    Run().PlayerControlForbid(RunHolder::Rush, false);
    stage->Pass(0.2s);
    EXPECT_EQ(Says(), "おれの、\nふとんだ！");
    const auto speech = stage->World().FindByName("BossSpeech");
    // Hidden by hand, so that the bubble would be active again if he said it a second time.
    // Another lock put on and taken off gives him the occasion.
    speech->SetActive(false);
    for (const bool rushes : {true, false}) {
        Run().PlayerControlForbid(RunHolder::Rush, rushes);
        stage->Pass(0.2s);
    }
    EXPECT_FALSE(speech->IsActive()) << "he has said it";
}

TEST_F(AtATurningPoint, ABossThinksAloudAfterARushUnlessItHasCostHimHisTemper)
{
    MeetABoss();
    const auto saysAfterARush = [&](bool isAngry) {
        Run().Events.EndRushAttack.OnNext();
        // Sent right after the end of the rush, before any time passes, so that the anger can
        // still take the place of the thought.
        if (isAngry) Run().Events.AngerValueUpdateEvent.OnNext(1);
        stage->Pass(1.5s);
        return Says();
    };
    EXPECT_EQ(saysAfterARush(false), "いま、\n晴れなかった？");
    EXPECT_EQ(saysAfterARush(true), "おれの、\nふとんだ！");
    // The same events as in the line before, but now he has a thought again: his temper is lost
    // already, and the words for that aren't repeated.
    EXPECT_EQ(saysAfterARush(true), "……日に、\nやけた。");
}

TEST_F(AtATurningPoint, ABossSaysOneThingAtATimeAndAllOfItIsInThePicture)
{
    SetOffOn("STG1000001");
    stage->hand.WaitFor("BossUI/BossName", 200);
    const auto say = [&] {
        auto& bubble = engine::Instantiate("Run/Bubble");
        // So far to the side that a bubble left at this place could reach beyond the edge of the
        // picture.
        bubble.place.SetWorldPosition({9, 4, 8});
        bubble.SetActive(true);
        stage->Pass(0.1s);
        return bubble.Get<engine::WorldSprite>();
    };
    const auto first = say();
    EXPECT_TRUE(first->IsActiveAndEnabled());
    constexpr float half = 2.1f;
    // Half the width, scaled by the size of the bubble, is added to the place where it is shown,
    // which need not be where it was put. The point on the screen is that of its right edge.
    const auto edge =
        engine::CameraBrain::Main()->ToScreen(first->ShownAt() + engine::Vector3{half * first->Size, 0, 0});
    EXPECT_LE(edge.x, engine::Display::Current().Pixels().x);
    const auto second = say();
    EXPECT_FALSE(first->IsActiveAndEnabled());
    EXPECT_TRUE(second->IsActiveAndEnabled());
    Run().Events.EndRushAttack.OnNext();  // which leaves him with a thought
    stage->Pass(1.5s);
    // The thought has a bubble too, so it sends the second one away just as that one did the
    // first.
    EXPECT_FALSE(second->IsActiveAndEnabled());
}

TEST_F(AtATurningPoint, AFelledBossStandsBeforeThePartyWhereverTheRushHasFoundHim)
{
    MeetABoss();
    const auto boss = EnemyManager::Instance().Target.Value();
    // Up to 40 s of filling the weakness points again and again until the rush takes over the
    // controls. The assertion below tells a rush from a loop that has merely run out.
    for (int i = 0; i < 400 && !Run().IsControlForbiddenBy(RunHolder::Rush); ++i) {
        for (const auto& shield : boss->Self().GetAllInChildren<WeaknessPoint>()) shield->ForceAddValue(10000);
        stage->Pass(0.1s);
    }
    ASSERT_TRUE(Run().IsControlForbiddenBy(RunHolder::Rush));
    // With one point of life left, the next hit of the rush fells him.
    boss->ForceDamage(boss->HP() - 1);
    // Moves him 9 further along the lane, so that without a correction he would stand too far off
    // in the farewell.
    boss->LaneMovement()->ForceMove(boss->LaneMovement()->Position() + 9);
    stage->hand.WaitFor("FarewellCamera", 40);
    stage->Pass(0.1s);
    EXPECT_NEAR(boss->Place().WorldPosition().z - Run().MyPlayer()->Place().WorldPosition().z, 8.5f, 0.5f);
}

TEST_F(AtATurningPoint, ABossWhoGoesBeforeHisLastWordHoldsNobodyUp)
{
    MeetABoss();
    const auto boss = EnemyManager::Instance().Target.Value();
    boss->ForceDamage(boss->GetMaxHP());
    stage->hand.WaitFor("FarewellCamera");
    // He is gone in the middle of his farewell. What waits for his last word must go on without
    // him, or the result never comes.
    boss->DestroySelf();
    stage->hand.WaitFor("ResultMenu", 100);
}
