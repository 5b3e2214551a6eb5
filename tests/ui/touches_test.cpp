/*
 * Sends fingers and keys into the input and checks what buttons and scroll views make of them. A
 * gesture is put in first and answered when the stage runs a frame, so the tests run one before
 * they read the outcome. The fixture collects the names of clicked buttons in one text, in the
 * order of the clicks, and each test begins with a fresh stage.
 */
#include <gtest/gtest.h>

#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/touches.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

struct TouchTest : testing::Test {
    // Members are initialised in the order in which they stand, so the stage is there before
    // Instantiate and Input::Current are called.
    TestStage stage{EngineSettings{.content = "tests/ui/content"}};
    Entity& screen = Instantiate("Touches");
    Input& input = Input::Current();
    std::string heard;
    TouchTest()
    {
        for (const char* name : {"Under", "First", "Second"}) {
            At(name)->OnClick().Subscribe([this, name](Unit) { heard += std::string(name) + " "; }).AddTo(stage);
        }
        stage.Frame();
    }

    Ref<Button> At(const char* name) { return screen.Find(name)->Get<Button>(); }
    Vector2 MiddleOf(const char* name) { return screen.Find(name)->Get<Rectangle>()->ScreenArea().Center(); }
    // Empties the text as it reads it, so each check sees only the clicks since the last one.
    std::string Heard() { return std::exchange(heard, ""); }
    // Puts in both halves of a tap without a frame between them; the caller has to run one before
    // anything is heard.
    void Tap(const char* name)
    {
        input.Press(1, MiddleOf(name));
        input.Release(1, MiddleOf(name));
    }
};

}

// All fifty taps wait for one single frame, and none may be merged with another or put off to the
// next.
TEST_F(TouchTest, AnswerEachTapInTheFrameInWhichItArrives)
{
    for (int i = 0; i < 50; ++i) Tap("Under");
    stage.Frame();
    EXPECT_EQ(heard.size(), 50 * std::string("Under ").size());
}

TEST_F(TouchTest, ReachOnlyWhatIsUppermostAndMayBeUsed)
{
    const auto tap = [&] {
        Tap("Under");
        stage.Frame();
        return Heard();
    };
    EXPECT_EQ(tap(), "Under ");  // through the picture that lets fingers pass
    screen.Find("Cover")->SetActive(true);
    EXPECT_EQ(tap(), "");
    // At lists everything under the point with the uppermost first, also what the cover keeps from
    // being tapped.
    const auto found = Touches::Current().At(MiddleOf("Under"));
    ASSERT_GE(found.size(), 2u);
    EXPECT_EQ(found[0]->Self().Name(), "Cover");
    EXPECT_EQ(found[1]->Self().Name(), "Under");

    screen.Find("Cover")->Destroy();
    EXPECT_EQ(tap(), "Under ");
    At("Under")->SetInteractable(false);
    EXPECT_EQ(tap(), "");
    // A click by code is refused as well, not only one by a finger.
    At("Under")->Click();
    EXPECT_EQ(Heard(), "");
    At("Under")->SetInteractable(true);
    const auto group = screen.Add<CanvasGroup>();
    // The group sits on the screen above the button, which is itself still interactable.
    group->SetInteractable(false);
    EXPECT_EQ(tap(), "");
}

TEST_F(TouchTest, ClickOnlyWhereTheFingerWentDown)
{
    int exits = 0, ups = 0;
    At("Under")->OnPointerExit().Subscribe([&](const auto&) { ++exits; }).AddTo(stage);
    At("Under")->OnPointerUp().Subscribe([&](const auto&) { ++ups; }).AddTo(stage);
    input.Press(1, MiddleOf("Under"));
    stage.Frame();
    EXPECT_TRUE(At("Under")->IsPressed());
    input.Move(1, MiddleOf("First"));
    stage.Frame();
    EXPECT_FALSE(At("Under")->IsPressed());
    // The finger goes down on one button and up on another, so neither is clicked, yet the first
    // still hears that the finger was lifted.
    input.Release(1, MiddleOf("First"));
    stage.Frame();
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(exits, 1);
    EXPECT_EQ(ups, 1);

    // Two fingers are two taps.
    input.Press(1, MiddleOf("Under"));
    input.Press(2, MiddleOf("First"));
    input.Release(2, MiddleOf("First"));
    input.Release(1, MiddleOf("Under"));
    stage.Frame();
    // Clicks come in the order of the releases, not of the presses.
    EXPECT_EQ(Heard(), "First Under ");
}

TEST_F(TouchTest, FindWhatIsTurnedAndMissWhatHasShrunkToNothing)
{
    // The button reaches 200 to the side of its middle but not 200 below it; a quarter turn swaps
    // the two.
    const Vector2 middle = MiddleOf("Under"), side = middle - Vector2(200, 0), below = middle - Vector2(0, 200);
    const auto hits = [&](Vector2 at) { return Touches::Current().TargetAt(at) == Ref<TouchArea>(At("Under")); };
    EXPECT_TRUE(hits(side));
    EXPECT_FALSE(hits(below));
    screen.Find("Under")->place.rotation = Quaternion::Euler(0, 0, 90);
    EXPECT_FALSE(hits(side));
    EXPECT_TRUE(hits(below));
    // Without any width not even the middle is hit.
    screen.Find("Under")->place.scale = {0, 1, 1};
    EXPECT_FALSE(hits(middle));
}

TEST_F(TouchTest, HearNoClickOfWhatWasSwitchedOffUnderTheFinger)
{
    // Runs a frame after the press, so that the change meets a button that is already held down.
    const auto press = [&](auto meanwhile) {
        input.Press(1, MiddleOf("Under"));
        stage.Frame();
        meanwhile();
        input.Release(1, MiddleOf("Under"));
        stage.Frame();
        return Heard();
    };
    EXPECT_EQ(press([] {}), "Under ");
    EXPECT_EQ(press([&] { At("Under")->SetInteractable(false); }), "");
    At("Under")->SetInteractable(true);
    EXPECT_EQ(press([&] { screen.Find("Under")->SetActive(false); }), "");
    screen.Find("Under")->SetActive(true);
    // Nobody told the end of this finger, as when a window loses it. The next one counts all the same.
    EXPECT_EQ(press([&] { input.Press(1, MiddleOf("Under")); }), "Under ");
    // The button goes away during its own click, and the rest of that frame has to cope with it.
    // The name is still heard, since the fixture listens too.
    At("Under")->OnClick().Subscribe([this](Unit) { screen.Find("Under")->Destroy(); }).AddTo(stage);
    EXPECT_EQ(press([] {}), "Under ");
    EXPECT_FALSE(screen.Find("Under"));
}

TEST_F(TouchTest, MoveAViewWithTheLaterOfTwoFingers)
{
    const auto view = screen.Find("List")->Get<ScrollView>();
    const Vector2 start = MiddleOf("First");
    // Goes in ten steps with a frame after each, as a drag needs more than a single jump. Both
    // distances count upwards from the middle of the first button.
    const auto move = [&](int finger, float from, float to) {
        for (int i = 1; i <= 10; ++i) {
            input.Move(finger, start + Vector2(0, from + (to - from) * 0.1f * static_cast<float>(i)));
            stage.Frame();
        }
    };
    input.Press(1, start);
    move(1, 0, 100);
    const float before = view->VerticalPosition();
    input.Press(2, start - Vector2(0, 150));
    move(2, -150, -50);
    const float after = view->VerticalPosition();
    EXPECT_NEAR(before - after, 0.2f, 0.001f);  // it went on from where it was
    // The first finger is still down, but since the second one came it no longer moves the view.
    move(1, 100, 150);
    EXPECT_EQ(view->VerticalPosition(), after);
}

TEST_F(TouchTest, LeaveToAViewWithinAnotherWhatGoesItsWay)
{
    const auto page = Instantiate("Nested").Get<ScrollView>();
    const auto row = page->Self().Find("Row")->Get<ScrollView>();
    const auto swipe = [&](const char* way) {
        stage.hand.Swipe(way, "Row");
        stage.Pass(2s);
        // Tells whether the row has left its start and whether the page has left its top. The row
        // stays where the first swipe took it, so it is true after the second as well.
        return std::pair(row->HorizontalPosition() > 0, page->VerticalPosition() < 1);
    };
    EXPECT_EQ(swipe("left"), std::pair(true, false));
    EXPECT_EQ(swipe("up"), std::pair(true, true));
}

TEST_F(TouchTest, TurnAPressIntoADragOfTheViewAround)
{
    const auto view = screen.Find("List")->Get<ScrollView>();
    std::vector<float> told;
    view->OnScroll().Subscribe([&](Vector2 at) { told.push_back(at.y); }).AddTo(stage);
    EXPECT_EQ(view->VerticalPosition(), 1);
    const Vector2 start = MiddleOf("Second");
    input.Press(1, start);
    stage.Frame();
    for (int i = 1; i <= 10; ++i) {
        input.Move(1, start + Vector2(0, 20.0f * i));
        stage.Frame();
    }
    EXPECT_FALSE(At("Second")->IsPressed());
    // Of the 200 that the finger went, the first step of 20 doesn't count. The other 180 move the
    // view by 0.45, so the whole way is 400.
    EXPECT_NEAR(view->VerticalPosition(), 0.55f, 0.001f);  // the first step only turned the press into a drag
    input.Release(1, start + Vector2(0, 200));
    stage.Pass(3s);  // it glides on and rests at the end
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(view->VerticalPosition(), 0);
    EXPECT_EQ(told.back(), 0);
    EXPECT_FALSE(view->IsMoving());

    // What has left the view can't be touched there.
    Tap("First");
    stage.Frame();
    EXPECT_EQ(Heard(), "");
    view->ScrollToTop();
    Tap("First");
    stage.Frame();
    EXPECT_EQ(Heard(), "First ");

    // Shorter content has no room to scroll.
    screen.Find("Third")->SetActive(false);
    screen.Find("Fourth")->SetActive(false);
    stage.Frames(2);
    // With two rows fewer everything fits, and the position stays at the top whatever is asked
    // for.
    view->SetVerticalPosition(0);
    stage.Frame();
    EXPECT_EQ(view->VerticalPosition(), 1);
}

// Pointers get numbers of their own: finger 7 goes down twice and is listed as 0 and then as 1.
TEST_F(TouchTest, ListPointersAsTheyAreInEachFrame)
{
    const auto phases = [&] {
        std::string text;
        for (const auto& p : input.Pointers()) {
            static constexpr const char* names[] = {":began ", ":moved ", ":rests ", ":ended ", ":lost "};
            text += std::to_string(p.id) + names[int(p.phase)];
        }
        return text;
    };
    input.Press(7, {1, 1});
    input.Release(7, {1, 1});
    input.Press(7, {2, 2});
    input.PressKey(Key::Escape);
    stage.Frame();
    // The first touch has ended already, but its end waits for the next frame, so that nobody
    // misses its beginning.
    EXPECT_EQ(phases(), "0:began 1:began ");
    EXPECT_TRUE(input.IsKeyDown(Key::Escape));
    stage.Frame();
    EXPECT_EQ(phases(), "0:ended 1:rests ");
    EXPECT_FALSE(input.IsKeyDown(Key::Escape));
    input.Cancel(7);
    stage.Frame();
    EXPECT_EQ(phases(), "1:lost ");
}

TEST_F(TouchTest, LeaveAloneWhatTheFirstOfTwoTapsBringsUnderTheFinger)
{
    const auto first = At("First");
    // Kept from before the first tap, because the button is switched off by it and the later taps
    // must hit the same spot.
    const auto place = MiddleOf("First");
    first->OnClick().Subscribe([&](Unit) { first->Self().SetActive(false); }).AddTo(stage);  // the next moves up
    const auto tap = [&] {
        input.Press(1, place);
        input.Release(1, place);
        stage.Frame();
        return Heard();
    };
    EXPECT_EQ(tap(), "First ");
    // The second button is under the finger by now, but has been there too short a time to be
    // meant. After 300 ms it answers.
    EXPECT_EQ(tap(), "");
    stage.Pass(300ms);
    EXPECT_EQ(tap(), "Second ");
}
