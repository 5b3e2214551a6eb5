/*
 * Checks what a first run teaches and when: which message, picture or word shows, what counts as
 * having tried it, and what it may hold up. Tests set off on a course or go on to a boss, raise a
 * lesson or an event themselves, let time pass and look at the display or at HasLearned. Lessons
 * remembered beforehand keep their pictures out of the way. As a learned lesson stays learned,
 * attempts that must not count come before the one that does.
 */
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/scenery/camera_rig.h"
#include "engine/ui/rectangle.h"
#include "game/data/master_tables.h"
#include "game/enemies/ai/boss_state_actions.h"
#include "game/ingame/learned_lessons.h"
#include "game/ingame/next_step.h"
#include "game/ingame/tutorial_hints.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/warning_area.h"
#include "game/ui/image_info_window.h"
#include "tests/ingame/in_a_run.h"

using namespace Orvane;

namespace {

using Lesson = InGameTutorialType;

// A first run, whose course the test takes over.
class InTheFirstRun : public InARun {
protected:
    InTheFirstRun()
    {
        State().CurrentUser.Status.TutorialStep = TutorialStep::Run;
        RememberLesson(Lesson::Attack);  // whose picture would hold the test up on its way to the boss
    }

    // Raises a lesson through the event of the run, so that a test needn't reach a certain place
    // on the course.
    static void Raise(Lesson lesson) { Run().Events.TutorialEvent.OnNext(lesson); }
    // Says whether the line of the tutorial shows. While it does, other words than the expected
    // ones fail the test, although the answer is still true. When it is hidden the words don't
    // matter, so IsTaught("") serves to ask for that.
    bool IsTaught(const char* words)
    {
        const auto line = stage->World().FindByName("Tutorial")->Find("Message")->Get<engine::Animator>();
        if (line->IsIn("Hidden")) return false;
        stage->hand.Expect(words, "Tutorial/Message/MessageText");
        return true;
    }
    // Rush holds the controls as long as it lasts, which is the sign used here.
    static bool IsRushing() { return Run().IsControlForbiddenBy(RunHolder::Rush); }
    void Drum(float seconds)
    {
        auto& input = engine::Input::Current();
        // A tap takes 0.2 seconds, half of it pressed. Drum(0.4f) makes two taps, Drum(2.5f)
        // thirteen.
        for (float passed = 0; passed < seconds; passed += 0.2f) {
            input.Press(0, {300, 500});
            stage->Pass(0.1s);
            input.Release(0, {300, 500});
            stage->Pass(0.1s);
        }
    }
};

}

TEST_F(InTheFirstRun, ALessonIsOverWhenItWasTriedAndElseItComesBack)
{
    SetOffOn("STG1001001");
    // No skill is offered that would be refused.
    const auto offer = stage->World().FindByName("Ring")->Find("Center/SkillGaugeMax");
    // The skills are charged, so it isn't their charge that keeps the offer away.
    for (const auto& hero : Run().MyPlayer()->AllCharacter()) hero->AdjustActionSkillCoolTime(-1);
    stage->Pass(0.1s);
    EXPECT_FALSE(offer->IsActive());

    Raise(Lesson::Jump);
    // Raised at once with the first, but it has to wait until that one has been tried.
    Raise(Lesson::Jump2);
    // Shown at 8 seconds, hidden at 12, and back at 16, because no jump came in between.
    stage->Pass(8s);
    EXPECT_TRUE(IsTaught("このボタンで、ジャンプ"));
    stage->Pass(4s);
    EXPECT_FALSE(IsTaught(""));
    stage->Pass(4s);
    EXPECT_TRUE(IsTaught("このボタンで、ジャンプ")) << "nobody has tried it";
    // The jump ends the lesson: praise follows at once, and the waiting second lesson after it.
    Run().Events.JumpEvent.OnNext();
    stage->Pass(0.3s);
    EXPECT_TRUE(IsTaught("ふわり"));
    stage->Pass(3s);
    EXPECT_TRUE(IsTaught("もう一度ジャンプ")) << "which needs the other";

    EXPECT_TRUE(HasLearned(Lesson::Jump)) << "also in the next attempt";
    EXPECT_FALSE(HasLearned(Lesson::Jump2));
}

TEST_F(InTheFirstRun, ASwipeAtTheEdgeOfTheRoadIsNoChangeOfLane)
{
    SetOffOn("STG1001001");
    Raise(Lesson::LaneChange);
    stage->Pass(2s);
    auto& swipes = Run().Events.SwipeEvent;
    // The party stands at the left edge, so the first swipe leads nowhere. It has to come first:
    // after the right one the lesson would be learned for good.
    for (const auto [way, counts] :
         {std::pair(InGameEvents::InputDirection::Left, false), std::pair(InGameEvents::InputDirection::Right, true)}) {
        swipes.OnNext(way);
        stage->Pass(0.5s);
        EXPECT_EQ(HasLearned(Lesson::LaneChange), counts);
    }
}

TEST_F(InTheFirstRun, ASkillThatIsTooEarlyLooksSoAndSaysSoAndThenTellsHow)
{
    SetOffOn("STG1001001");
    const auto ring = stage->World().FindByName("Ring");
    // Taps the icon and tells whether the ring answers with a word a tenth of a second later.
    const auto tap = [&] {
        stage->hand.Tap("MainSkillIcon");
        stage->Pass(0.1s);
        return ring->Find("Word")->IsActive();
    };
    EXPECT_TRUE(ring->Find("Center/Unselectable")->IsActive());
    EXPECT_TRUE(tap());
    stage->hand.Expect("ボスのところ", "Ring/Word");
    // Takes away the first reason for a refusal, that the boss isn't there yet. What remains is
    // the missing charge, and the word has to change with it.
    Run().MyPlayer()->IsCharacterChangeAllowed = true;
    RememberLesson(Lesson::BossShield);
    stage->Pass(2s);
    EXPECT_FALSE(ring->Find("Center/Unselectable")->IsActive());
    EXPECT_TRUE(tap());
    stage->hand.Expect("準備中", "Ring/Word");
    for (const auto& hero : Run().MyPlayer()->AllCharacter()) hero->AdjustActionSkillCoolTime(-1);
    stage->Pass(4s);
    stage->hand.Expect("2回タップ", "Center/SkillGaugeMax/SkillLogo");
    // With a charged skill the first tap is no mistake, so no word comes at once. Only when the
    // second tap stays away for a second does the ring ask for it.
    EXPECT_FALSE(tap());
    stage->Pass(1s);
    stage->hand.Expect("もう1回", "Ring/Word");
}

TEST_F(InTheFirstRun, ThreeHitsOnTheWayAreForgiven)
{
    SetOffOn("STG1001001");
    const int whole = Run().Hp.Value();
    // What is still missing a second after each hit. From 1000, each of the first three leads to
    // 950 and back to 1000; the fourth stays at 950.
    for (const int lost : {0, 0, 0, 50}) {
        Run().Events.DamageEvent.OnNext({.Damage = 50});
        EXPECT_EQ(Run().Hp.Value(), whole - 50);
        stage->Pass(1s);
        EXPECT_EQ(Run().Hp.Value(), whole - lost);
    }
}

TEST_F(InTheFirstRun, APictureStopsNobody)
{
    MeetABoss();
    EXPECT_FALSE(Run().MyPlayer()->IsCharacterChangeAllowed);
    Raise(Lesson::BossShield);
    // The lesson itself allows the change of character, at once and before its picture appears.
    EXPECT_TRUE(Run().MyPlayer()->IsCharacterChangeAllowed);
    stage->hand.WaitFor("ImageInfoWindow");
    const float mileage = Run().Mileage();
    const int lane = Run().MyPlayer()->CurrentLaneIndex();
    // Swipes to a lane that exists: to the right from lane 0, to the left from any other.
    stage->hand.Swipe(lane > 0 ? "left" : "right");
    stage->Pass(1s);
    EXPECT_TRUE(Shows("ImageInfoWindow"));
    EXPECT_TRUE(IsTaught("シールドの前で"));
    EXPECT_GT(Run().Mileage(), mileage);
    EXPECT_NE(Run().MyPlayer()->CurrentLaneIndex(), lane);
}

TEST_F(InTheFirstRun, SkillsAreToldOfWhenTheFirstRedGroundHasPassed)
{
    for (const auto lesson : {Lesson::BossShield, Lesson::BossAroma}) RememberLesson(lesson);  // no picture
    MeetABoss();
    auto& party = *Run().MyPlayer();
    party.IsCharacterChangeAllowed = true;
    // The party doesn't get out of the way here, and its hits would disturb the course of things.
    party.Hits().StayInvincible(true);
    for (const auto& hero : party.AllCharacter()) hero->AdjustActionSkillCoolTime(-1);
    const auto word = stage->World().FindByName("Ring")->Find("Word");
    // Remembers that red ground has been under the party at some time. The word has to come after
    // that, and not while it is still there. The loop gives up after 60 seconds.
    bool hasSeenRed = false;
    for (int i = 0; i < 600 && !word->IsActive(); ++i) {
        stage->Pass(0.1s);
        hasSeenRed = hasSeenRed || WarningArea::IsUnderParty();
    }
    stage->hand.Expect("2回タップで、スキル！", "Ring/Word");
    EXPECT_TRUE(hasSeenRed);
    EXPECT_FALSE(WarningArea::IsUnderParty());
}

TEST_F(InTheFirstRun, WhoIsHitAllTheSameHasNotGotAway)
{
    for (const auto lesson : {Lesson::BossShield, Lesson::BossAroma}) RememberLesson(lesson);  // no picture
    MeetABoss();
    Raise(Lesson::BossBrake);
    const auto party = Run().MyPlayer();
    // The hit one comes first, because an escape that counts would leave the lesson learned for
    // both.
    for (const bool isHit : {true, false}) {
        party->Hits().StayInvincible(!isHit);
        // Waits also until the party has recovered, so that the second turn doesn't begin with the
        // hurt of the first.
        const auto isToFlee = [&] { return WarningArea::IsUnderParty() && !party->Hits().IsHurt(); };
        for (int i = 0; i < 600 && !isToFlee(); ++i) stage->Pass(0.1s);
        ASSERT_TRUE(isToFlee());
        Run().Events.BrakeStartEvent.OnNext();  // and stays there
        stage->Pass(4s);
        EXPECT_EQ(HasLearned(Lesson::BossBrake), !isHit);
    }
}

TEST_F(InTheFirstRun, NoHandLeadsBackIntoRedGround)
{
    for (const auto lesson : {Lesson::BossShield, Lesson::BossAroma}) RememberLesson(lesson);  // no picture
    MeetABoss();
    auto& party = *Run().MyPlayer();
    party.Hits().StayInvincible(true);
    const auto hand = stage->World().FindByName("Hints")->Find("Hands/First")->Get<engine::Animator>();
    int framesBehindRed = 0, framesWithHand = 0;
    for (int i = 0; i < 300; ++i) {  // it does what a hand would show, as far as it is safe
        // Asked for again in each turn, so that the hints keep leading while the test moves the
        // party, for 300 turns of 0.2 seconds.
        stage->World().Find<TutorialHints>()->LeadToShields(true);
        // On red ground the way off it comes first, otherwise the way to the shield.
        const auto next = WarningArea::IsUnderParty() ? StepOffRed(party) : WayToShield(party).Next;
        if (next && !LeadsIntoRed(party, *next)) Run().Events.SwipeEvent.OnNext(*next);
        stage->Pass(0.2s);
        const auto wanted = WayToShield(party).Next;
        // Looks only at moments when the next step to the shield would lead into red and the party
        // itself stands outside it. There the hand must stay down.
        if (!wanted || !LeadsIntoRed(party, *wanted) || WarningArea::IsUnderParty()) continue;
        ++framesBehindRed;
        framesWithHand += hand->IsIn("Up") ? 1 : 0;
    }
    // Without such a moment the check below would pass without having tested anything.
    EXPECT_GT(framesBehindRed, 0);
    EXPECT_EQ(framesWithHand, 0);
}

TEST_F(InTheFirstRun, OneSwipeUpLeadsToAShieldFromFarBehind)
{
    using enum InGameEvents::InputDirection;
    RememberLesson(Lesson::BossShield);  // no picture
    MeetABoss();
    auto& party = *Run().MyPlayer();
    party.Hits().StayInvincible(true);
    // Leaves each swipe 0.7 seconds to take effect before the way is asked for again.
    const auto swipe = [&](InGameEvents::InputDirection way) {
        Run().Events.SwipeEvent.OnNext(way);
        stage->Pass(0.7s);
    };
    // Waits up to ten seconds for a shield. Then the party moves into its lane, so that only the
    // distance is left to overcome.
    for (int i = 0; i < 100 && !WayToShield(party).Shield; ++i) stage->Pass(0.1s);
    while (WayToShield(party).Next == Left || WayToShield(party).Next == Right) swipe(*WayToShield(party).Next);
    // Two swipes down lead to the line farthest behind, which has the index -1.
    for (int i = 0; i < 2; ++i) swipe(Down);
    ASSERT_EQ(party.CurrentLineIndex(), -1);
    swipe(Up);
    stage->Pass(0.8s);
    EXPECT_TRUE(WayToShield(party).Shield);
    // The shield must still stand, as a missing one would leave no next step either.
    EXPECT_FALSE(WayToShield(party).Next) << "its blows reach it";
}

// What he strikes with it, and what is said and counted there, stays free.
TEST_F(InTheFirstRun, ASkillHasItsBandBeforeABossToo)
{
    MeetABoss();
    Run().MyPlayer()->IsCharacterChangeAllowed = true;
    for (const auto& hero : Run().MyPlayer()->AllCharacter()) hero->AdjustActionSkillCoolTime(-1);
    // One event may come at a time when no skill can start, so it is repeated for up to ten
    // seconds, until the band shows.
    for (int i = 0; i < 100 && !Shows("ActionSkillBoss"); ++i) {
        Run().Events.ActivateSkillEvent.OnNext();
        stage->Pass(0.1s);
    }
    ASSERT_TRUE(Shows("ActionSkillBoss"));
    stage->Pass(0.2s);
    const auto band = stage->World().FindByName("ActionSkillBoss/Band")->Get<engine::Rectangle>()->ScreenArea();
    const auto feet = engine::CameraBrain::Main()->ToScreen(Run().MyPlayer()->Place().WorldPosition());
    // The whole band has to keep to smaller screen y than the feet of the party, so the two don't
    // overlap.
    EXPECT_LT(band.YMax(), feet.y);
}

TEST_F(InTheFirstRun, AMessageMayHoldTheRunUntilItIsRead)
{
    SetOffOn("STG1001001");
    // Puts a catalogue with a single entry in place, so the text and the pause don't depend on the
    // usual tables. The entry numbered 7 is the one that Lesson::Jump shows.
    engine::Own<MasterTables>().Read("IGTCatalogue", R"({"ID": "IGTCatalogue", "InGameTutorials": [
        {"No": 7, "Description": "よんでね", "Pause": true}]})");
    Raise(Lesson::Jump);
    stage->hand.WaitFor("CloseMessageButton");
    EXPECT_TRUE(IsTaught("よんでね"));
    const float mileage = Run().Mileage();
    stage->Pass(3s);
    // Exactly equal: the run stands still, and isn't merely slowed.
    EXPECT_EQ(Run().Mileage(), mileage);
    stage->hand.Tap("CloseMessageButton");
    stage->Pass(1s);
    EXPECT_GT(Run().Mileage(), mileage);
    EXPECT_FALSE(IsTaught(""));
}

TEST_F(InTheFirstRun, OneThatIsReadDoesntReturnAtOnceAlthoughASkillCutTheLastOneShort)
{
    SetOffOn("STG1001001");
    Run().MyPlayer()->IsCharacterChangeAllowed = true;
    Raise(Lesson::LaneChange);
    stage->Pass(1.5s);
    ASSERT_TRUE(IsTaught("レーンを変えよう"));
    // The skill cuts the message about lanes short after 1.5 seconds.
    Run().Events.ActivateSkillEvent.OnNext();
    stage->Pass(1.3s);
    // Tries the lesson that was cut, towards a lane that exists, so it is done before the next one
    // is raised.
    Run().Events.SwipeEvent.OnNext(Run().MyPlayer()->CurrentLaneIndex() == 0 ? InGameEvents::InputDirection::Right
                                                                             : InGameEvents::InputDirection::Left);
    stage->Pass(3s);
    engine::Own<MasterTables>().Read("IGTCatalogue", R"({"ID": "IGTCatalogue", "InGameTutorials": [
        {"No": 7, "Description": "よんでね", "Pause": true}]})");
    Raise(Lesson::Jump);
    stage->hand.WaitFor("CloseMessageButton");
    stage->hand.Tap("CloseMessageButton");
    stage->Pass(2s);
    // The closed message must stay away for these two seconds, whatever the one before it left
    // behind.
    EXPECT_FALSE(Shows("CloseMessageButton"));
}

TEST_F(InTheFirstRun, TheFirstRushWaitsForItsPicture)
{
    MeetABoss();
    Run().Events.StartRushAttack.OnNext({&EnemyManager::Instance().Target.Value()->Self(), {}});
    stage->hand.WaitFor("ImageInfoWindow");
    stage->hand.Expect("連打", "ImageInfoWindow/Words");
    // Half a second after the picture appears, the rush still waits; two seconds later it has
    // begun without a tap.
    stage->Pass(0.5s);
    EXPECT_FALSE(IsRushing());
    stage->Pass(2s);
    EXPECT_TRUE(IsRushing());
}

TEST_F(InTheFirstRun, DrummingEndsThePictureThatAsksForIt)
{
    MeetABoss();
    Run().Events.StartRushAttack.OnNext({&EnemyManager::Instance().Target.Value()->Self(), {}});
    stage->hand.WaitFor("ImageInfoWindow");
    // Two taps are enough. The picture must be up before they start, which sets this apart from
    // drumming that comes before it.
    Drum(0.4f);
    EXPECT_TRUE(IsRushing());
    EXPECT_FALSE(Shows("ImageInfoWindow"));
}

TEST_F(InTheFirstRun, NoRushBeginsWhileOneReads)
{
    MeetABoss();
    engine::Own<MasterTables>().Read("IGTCatalogue", R"({"ID": "IGTCatalogue", "InGameTutorials": [
        {"No": 7, "Description": "よんでね", "Pause": true}]})");
    Raise(Lesson::Jump);
    stage->hand.WaitFor("CloseMessageButton", 30);
    // Sets the boss's own action going while the message holds the run, so the rush would have its
    // cause but must wait for the reader.
    const auto stunned = EnemyManager::Instance().Target.Value()->GetInChildren<AlloutAction>();
    stunned->Action(AlloutAction::CreateParam(0)).Subscribe().AddTo(stunned.Get());
    stage->Pass(3s);
    EXPECT_FALSE(IsRushing());
}

TEST_F(InTheFirstRun, WhoDrumsAlreadyRushesWithoutIt)
{
    MeetABoss();
    Run().Events.StartRushAttack.OnNext({&EnemyManager::Instance().Target.Value()->Self(), {}});
    // Drums from the same moment on, without waiting for a picture, so none is needed to explain
    // it.
    Drum(2.5f);
    EXPECT_TRUE(IsRushing());
    EXPECT_FALSE(Shows("ImageInfoWindow"));
}
