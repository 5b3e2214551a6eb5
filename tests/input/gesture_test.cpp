/*
 * Sends one finger over an area that has several gestures at once and checks which of them answer.
 * Every gesture adds its name to a shared string, so a test sees both which were heard and in what
 * order. Touch plays a whole movement and hands the string over emptied, and the time between two
 * touches counts too, since quick taps belong together.
 */
#include "engine/input/gesture.h"

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/touch_area.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

struct Gestures : testing::Test {
    TestStage stage;
    Input& input = Input::Current();
    Entity& area = stage.World().NewEntity("Area");
    std::string heard;

    Gestures()
    {
        area.Add<Rectangle>();
        area.Add<TouchArea>();
        const auto twice = area.Add<TapGesture>();
        // Two tap gestures share the area and differ just in this number, so a tap can be told
        // from a double one.
        twice->NumberOfTapsRequired = 2;
        Hear(area.Add<TapGesture>()->OnTapped(), "tap");
        Hear(twice->OnTapped(), "double");
        Hear(area.Add<LongPressGesture>()->OnLongPressed(), "long");
        Hear(area.Add<PressGesture>()->OnPressed(), "press");
        Hear(area.Add<FlickGesture>()->OnFlicked(), "flick");
        stage.Frame();
    }
    void Hear(const Stream<Unit>& stream, const char* name)
    {
        stream.Subscribe([this, name](Unit) { heard += std::string(name) + " "; }).AddTo(stage);
    }
    // A finger that goes this far and is lifted after this time.
    std::string Touch(Vector2 way, int frames)
    {
        input.Press(1, {300, 300});
        for (int i = 1; i <= frames; ++i) {
            stage.Frame();
            // The way is spread evenly over the frames: 200 in 5 frames is 40 for each, in 60
            // frames a little over 3. Thus the same way can be a flick or a slow pull.
            input.Move(1, Vector2(300, 300) + way * (static_cast<float>(i) / static_cast<float>(frames)));
        }
        input.Release(1, Vector2(300, 300) + way);
        // The release is heard in this frame, so it has to pass before the string is taken.
        stage.Frame();
        return std::exchange(heard, "");
    }
};

}

TEST_F(Gestures, TellTheMovementsOfAFingerApart)
{
    EXPECT_EQ(Touch({}, 3), "press tap ");
    EXPECT_EQ(Touch({}, 3), "press double tap ");  // the single one waits for nothing
    // Long enough that the next touch doesn't count as one more tap in the row.
    stage.Pass(1s);
    EXPECT_EQ(Touch({}, 40), "press long ");
    EXPECT_EQ(Touch({200, 0}, 5), "press flick ");
    EXPECT_EQ(Touch({200, 0}, 60), "press ");  // slow
    // A finger that trembles by a few points still taps.
    EXPECT_EQ(Touch({5, 5}, 3), "press tap ");
}

TEST_F(Gestures, AreIdleAgainAfterTheirEnd)
{
    const auto flick = area.Get<FlickGesture>();
    std::vector<GestureState> states;
    flick->OnStateChanged()
        .Subscribe([&](GestureState state) {
            states.push_back(state);
            // The way can be read while the end is being told, before the gesture goes idle.
            if (state == GestureState::Ended) EXPECT_EQ(flick->ScreenFlickVector(), Vector2(0, 200));
        })
        .AddTo(stage);
    Touch({0, 200}, 5);
    using enum GestureState;
    EXPECT_EQ(states, (std::vector<GestureState>{Began, Ended, Idle}));

    input.Press(1, {300, 300});
    stage.Frame();
    // The finger is still down. A gesture switched off in the middle has to become idle at once,
    // without waiting for the release.
    area.SetActive(false);
    EXPECT_EQ(states.back(), Idle);
    input.Release(1, {300, 300});
    stage.Frame();
    // Takes away what the broken touch has left, so that the last check hears the new touch alone.
    heard.clear();
    area.SetActive(true);
    area.Destroy();
    EXPECT_EQ(Touch({}, 3), "");
}
