/*
 * Tests the animator with the states of a content file, stepping time by hand in frames of 0.1 s.
 * The fixture builds a window with a label inside and an animator whose events call back into the
 * window. The tests then check the pose, the window's own log and what was logged as an error.
 */
#include "engine/animation/animator.h"

#include <gtest/gtest.h>

#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace sample {

class Window : public Component {
public:
    std::string log;
    void Say(const std::string& text) { log += text + " "; }

private:
    // No test calls these two: the animation's events reach them by name, through EVENTS.
    void Beat(int times) { log += "beat" + std::to_string(times) + " "; }
    void Fail() { throw InvalidOperationException("no"); }
};
FIELDS(Window)
EVENTS(Window, Say, Beat, Fail)

struct Animating : testing::Test {
    TestStage stage{EngineSettings{.content = "tests/animation/content"}};
    Entity& window = stage.World().NewEntity("window");
    Entity& label = stage.World().NewEntity("Label", &window);
    Ref<Window> said = window.Add<Window>();
    Ref<Animator> animator;
    Animating()
    {
        label.place.position.x = 50;
        // Switched off while the animator is added, so that it starts only once its states are
        // named.
        window.SetActive(false);
        animator = window.Add<Animator>();
        // The field is written through the description of the class; the cast to void* gives the
        // address of the whole object, in which the field is then found.
        auto* states = animator->Class().fields().Find("states");
        *static_cast<std::string*>(states->In(dynamic_cast<void*>(animator.Get()))) = "window";
        window.SetActive(true);
    }
    void Run(int frames)
    {
        for (int i = 0; i < frames; ++i) stage.Frame(0.1);
    }
};

}

using namespace sample;

TEST_F(Animating, GoesThroughItsStatesMovesAndCalls)
{
    EXPECT_EQ(window.place.scale.x, 0);
    int ended = 0;
    PlayToEnd(animator, "Open").Subscribe([&](Unit) { ++ended; }).AddTo(stage);
    Run(2);
    EXPECT_FLOAT_EQ(window.place.scale.x, 0.5f);
    EXPECT_FLOAT_EQ(label.place.position.x, 45);
    EXPECT_EQ(animator->CurrentState().name, "Base Layer.Open");
    EXPECT_EQ(animator->CurrentState().tag, "busy");
    EXPECT_EQ(ended, 0);
    LogLines told;
    Run(3);
    EXPECT_EQ(told.Text(), "animations/window: Fail: InvalidOperationException: no");  // and the event behind it comes
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(animator->IsIn("Opened"));
    // This makes 1.9 s in all. The 3 comes with the event, as the argument of Beat.
    Run(14);
    EXPECT_EQ(said->log, "first last beat3 beat3 ");
    animator->SetTrigger("hurry");
    Run(1);
    EXPECT_EQ(window.place.scale.x, 0);
}

TEST_F(Animating, StandsAtATimeThatOthersDrive)
{
    animator->SetSpeed(0);
    // 0.25 is a share of the state, not seconds: in the test above 0.2 s already bring the scale
    // to 0.5. At speed 0 the five frames don't move it on.
    animator->Play("Open", 0, 0.25f);
    Run(5);
    EXPECT_FLOAT_EQ(window.place.scale.x, 0.25f);
}

TEST_F(Animating, AMissingStateIsLoggedAndCountsAsEnded)
{
    LogLines told;
    stage.Run(PlayToEnd(animator, "Nowhere"));
    EXPECT_EQ(told.Text(), "animations/window has no state \"Nowhere\"");

    // Nor does a file do harm that leads there by itself.
    told.lines.clear();
    animator->Play("Opened");
    animator->SetTrigger("leave");
    Run(2);
    EXPECT_TRUE(animator->IsIn("Opened"));
    EXPECT_EQ(told.Text(), "animations/window has no state \"Gone\"");
}
