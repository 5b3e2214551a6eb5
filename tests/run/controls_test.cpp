/*
 * Plays touches and keys into a run and checks which commands come out of its events. The fixture
 * turns each event into a word and adds it to one string; the helpers make a gesture, then return
 * and clear the words it caused. A control type has to be stored before Begin creates the
 * controls. Apart from the controls, the tests cover the direction of a swipe, the cover that
 * fades and flashes, and how many fingers each scene lets through.
 */
#include <gtest/gtest.h>

#include <array>

#include "engine/input/input.h"
#include "engine/ui/image.h"
#include "framework/prefs/player_prefs.h"
#include "game/player/multi_touch_blocker.h"
#include "game/player/operation.h"
#include "game/run/run_coordinator.h"
#include "game/state/gv.h"
#include "game/ui/fader.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
using GameConfig::ControlType;

namespace {

// A run that nobody has loaded yet, and what it hears of the player.
class Controls : public testing::Test {
protected:
    void Choose(ControlType type)
    {
        PlayerPrefsStaticInstance::SetInt(gv::ControlTypeKey, static_cast<int>(type));
        Begin();
    }
    void Begin()
    {
        Instantiate("InGame/Controls");
        Instantiate("Run/RunCoordinator");
        const auto hear = [this](const auto& event, auto name) {
            event.Subscribe([this, name](const auto& value) { _heard += name(value); }).AddTo(stage);
        };
        // The words stand in the order of InputDirection's values, since the value itself is the
        // index; a new direction needs its word at the same place.
        const auto way = [](InGameEvents::InputDirection to) {
            return std::string(std::array{"left ", "right ", "up ", "down "}[static_cast<std::size_t>(to)]);
        };
        hear(Events().SwipeEvent, way);
        hear(Events().CharaChangeEvent, [way](auto to) { return "hero-" + way(to); });
        hear(Events().JumpEvent, [](Unit) { return "jump "; });
        hear(Events().SkillEvent, [](Unit) { return "skill "; });
        stage.Frame();
    }
    static InGameEvents& Events() { return RunCoordinator::Instance().Events; }
    std::string Heard() { return std::exchange(_heard, ""); }

    std::string Swipe(const char* way, const char* on = "Course")
    {
        stage.hand.Swipe(way, on);
        return Heard();
    }
    std::string Tap(const char* on)
    {
        stage.hand.Tap(on);
        return Heard();
    }
    // The pause keeps an earlier tap from pairing with the first one here. Both taps end up in one
    // answer, so "skill " also shows that the first tap said nothing.
    std::string TapTwice(const char* on)
    {
        stage.Pass(1s);
        stage.hand.Tap(on);
        return Tap(on);
    }

    TestStage stage;
    Input& input = Input::Current();

private:
    std::string _heard;
};

}

TEST_F(Controls, WithTapsEverythingIsDoneOnTheOpenScreenAndTheRing)
{
    Choose(ControlType::Tap);
    EXPECT_EQ(Tap("Course"), "jump ");
    EXPECT_EQ(Swipe("left") + Swipe("right") + Swipe("up") + Swipe("down"), "left right up down ");
    EXPECT_EQ(Swipe("right", "CharaChangeIcon") + Swipe("left", "CharaChangeIcon"), "hero-right hero-left ");
    EXPECT_EQ(Swipe("up", "CharaChangeIcon"), "");
    EXPECT_EQ(TapTwice("CharaChangeIcon"), "skill ");
    EXPECT_EQ(Tap("CharaChangeIcon"), "");  // the first of the next two
}

// Nothing is chosen, so the controls act as they do without a stored type: taps on the open screen
// mean nothing, while swipes count even on the skill icon.
TEST_F(Controls, ANewPlayerHasButtonsToJumpAndToChangeTheHero)
{
    Begin();
    EXPECT_EQ(Tap("Course"), "");
    EXPECT_EQ(Tap("JumpButton"), "jump ");
    EXPECT_EQ(Tap("CharaChangeIconTop") + Tap("CharaChangeIconBottom"), "hero-left hero-right ");
    EXPECT_EQ(TapTwice("MainSkillIcon"), "skill ");
    EXPECT_EQ(Swipe("left") + Swipe("right") + Swipe("up") + Swipe("down"), "left right up down ");
    EXPECT_EQ(Swipe("left", "MainSkillIcon"), "left ");  // there the thumb rests
}

TEST_F(Controls, WithAllButtonsSwipesOnlyChangeTheLane)
{
    Choose(ControlType::ButtonMove);
    EXPECT_EQ(Tap("UpMoveButton") + Tap("DownMoveButton") + Tap("JumpButton"), "up down jump ");
    EXPECT_EQ(Tap("CharaChangeIconTop") + Tap("CharaChangeIconBottom"), "hero-left hero-right ");
    EXPECT_EQ(Swipe("left") + Swipe("right") + Swipe("up") + Swipe("down"), "left right ");
}

// A finger held for 0.07 s already counts as a tap, and lifting it adds nothing. A swipe needs
// more than 40 pixels here and is heard once, whatever the rest of that press does.
TEST_F(Controls, AnswerBeforeTheFingerIsLifted)
{
    Choose(ControlType::Tap);
    input.Press(1, {300, 700});
    stage.Pass(0.07s);
    EXPECT_EQ(Heard(), "jump ");
    input.Release(1, {300, 700});
    stage.Frame();
    EXPECT_EQ(Heard(), "");

    input.Press(1, {300, 700});
    input.Move(1, {340, 700});  // 0.31 cm
    stage.Frame();
    EXPECT_EQ(Heard(), "");
    // Both moves fall into one frame and make one swipe. Measured after 46 pixels or over the
    // whole 300 by 300, the way is sideways.
    input.Move(1, {346, 700});
    input.Move(1, {600, 1000});
    stage.Frame();
    EXPECT_EQ(Heard(), "right ");
    stage.Pass(0.5s);
    input.Release(1, {600, 1000});
    stage.Frame();
    EXPECT_EQ(Heard(), "");
}

// Each round is a tap that slips by one pixel and a swipe with the same finger, all before a frame
// passes. The controls must go through the touches in order; looking only at the finger's state at
// the frame would miss them all.
TEST_F(Controls, LoseNothingThatHappensWithinOneFrame)
{
    Choose(ControlType::Tap);
    for (int i = 0; i < 2; ++i) {
        input.Press(1, {300, 700});
        input.Release(1, {301, 700});
        input.Press(1, {300, 700});
        input.Move(1, {200, 700});
        input.Release(1, {200, 700});
    }
    stage.Frame();
    EXPECT_EQ(Heard(), "jump left jump left ");
}

// Each finger is followed by its own number, so the first can tap, lift and swipe while the second
// stays down. Y grows upwards, hence "up" for 700 to 800.
TEST_F(Controls, TwoThumbsDontHoldEachOtherUp)
{
    Choose(ControlType::Tap);
    input.Press(1, {500, 700});
    input.Press(2, {200, 700});
    stage.Frame();
    input.Release(1, {500, 700});
    input.Move(2, {200, 800});
    stage.Frame();
    EXPECT_EQ(Heard(), "jump up ");
    input.Press(1, {500, 700});  // while the other still lies there
    input.Move(1, {400, 700});
    stage.Frame();
    EXPECT_EQ(Heard(), "left ");
}

TEST_F(Controls, AThumbOnAButtonDoesntHoldUpTheOther)
{
    Choose(ControlType::Button);
    const Vector2 jump{660, 248};
    input.Press(1, jump);
    stage.Pass(3s);
    EXPECT_EQ(Heard(), "jump ");
    input.Press(2, {200, 700});
    input.Move(2, {100, 700});
    stage.Frame();
    EXPECT_EQ(Heard(), "left ");
}

// A finger that has rested on the open screen for 2.1 s silences its own move and the second
// finger's swipe too, unlike one that rests on a button. Once both are lifted, swipes count again.
TEST_F(Controls, AHandThatLiesOnTheScreenDoesntSwipe)
{
    Begin();
    input.Press(1, {300, 700});
    stage.Pass(2.1s);
    input.Move(1, {500, 700});
    input.Press(2, {100, 700});
    input.Release(2, {100, 700});
    input.Press(2, {100, 700});
    input.Move(2, {200, 700});
    stage.Frame();
    EXPECT_EQ(Heard(), "");
    input.Release(1, {500, 700});
    input.Release(2, {200, 700});
    EXPECT_EQ(Swipe("right"), "right ");
}

TEST_F(Controls, AreSilentWhileTheRunIsPausedOrHeldStill)
{
    Begin();
    auto& run = RunCoordinator::Instance();
    for (auto* still : {&run.IsPause, &run.IsStopMotion}) {
        still->Set(true);
        EXPECT_EQ(Swipe("left") + Tap("JumpButton"), "");
        still->Set(false);
        // This also shows that gestures made during the standstill are dropped and not delivered
        // late.
        EXPECT_EQ(Swipe("left") + Tap("JumpButton"), "left jump ");
    }
}

TEST_F(Controls, KeysServeWhoeverPlaysInAWindow)
{
    Begin();
    using enum Key;
    // Nine keys give eight words, because Left pressed twice within one frame counts once.
    for (const auto key : {Left, Left, Right, Up, Down, Space, S, Q, E}) input.PressKey(key);
    stage.Frame();
    EXPECT_EQ(Heard(), "left right up down jump skill hero-left hero-right ");
}

// A way is upright only if its height is more than twice its width: 10 by 20 is still Right, 10 by
// 21 is Up. No movement at all comes out as Left.
TEST(Swipes, AreUprightWhereTheyAreSteeperThanTwoToOne)
{
    using enum InGameEvents::InputDirection;
    const std::pair<Vector2, InGameEvents::InputDirection> ways[] = {
        {{10, 20}, Right},  {{10, 21}, Up},  {{10, -21}, Down}, {{-10, -20}, Left},
        {{-10, -21}, Down}, {{-10, 21}, Up}, {{0, 5}, Up},      {{0, 0}, Left}};
    for (const auto& [way, direction] : ways) EXPECT_EQ(DirectionOf(way), direction) << way.x << ", " << way.y;
}

TEST_F(Controls, TheScreenFadesAndFlashesWhereTheRunAsksForIt)
{
    auto& cover = Instantiate("Templates/UI/FadeController");
    cover.SetName("WhiteFader");
    Begin();
    const auto& image = *cover.Find("FadeImage")->Get<Image>();
    Events().FadeOutEvent.OnNext({Color::Black, 0.2f, 0});
    stage.Pass(0.3s);
    EXPECT_EQ(image.Color(), Color::Black);
    // The flash takes over from the black cover: after 0.2 s it is white and more than half
    // opaque, and after 0.7 s nothing is left, not even the black.
    Events().Flash.OnNext({Color::White, 0.1f, 0.4f});
    stage.Pass(0.2s);
    EXPECT_GT(image.Color().a, 0.5f);
    EXPECT_FALSE(image.CatchesTouches()) << "a jump beneath it counts";
    EXPECT_EQ(image.Color().WithAlpha(1), Color::White);
    stage.Pass(0.5s);
    EXPECT_EQ(image.Color().a, 0);
}

TEST(MultiTouch, IsForTheRunAlone)
{
    TestStage stage;
    auto& input = Input::Current();
    MultiTouchBlocker::Instance();
    for (const auto& [scene, fingers] : {std::pair{"Home", 1u}, {"InGame", 2u}, {"Result", 1u}}) {
        stage.World().LoadScene(scene, LoadMode::Single, [] {});
        input.Press(1, {100, 100});
        input.Press(2, {300, 100});
        stage.Frame();
        EXPECT_EQ(input.Pointers().size(), fingers) << scene;
        input.CancelAll();
        stage.Frames(2);
    }
}
