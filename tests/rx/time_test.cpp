/*
 * Drives timers and time-based operators with hand-made frames, mostly of 0.1 seconds, and notes
 * on which frame a value arrives. Listeners are tied to the stage, so running a frame moves the
 * clock and delivers what has become due.
 */
#include <gtest/gtest.h>

#include "engine/rx/run_to_end.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

struct Times : testing::Test {
    TestStage stage;
    std::string heard;
    template<class T> void Hear(const char* name, const Stream<T>& stream)
    {
        stream.Subscribe([this, name](const T&) { heard += name + std::to_string(Time().frame) + " "; }).AddTo(stage);
    }
    void Run(int count, double seconds = 0.1)
    {
        for (int i = 0; i < count; ++i) stage.Frame(seconds);
    }
};

}

TEST_F(Times, TimersFireOnWholeFramesAndNeverAtOnce)
{
    Hear("zero", Timer(0));
    Hear("one", Timer(1));
    Hear("every", Interval(0, 0.25));
    // The interval counts anew from the frame it fired on: 0.1 + 0.25 = 0.35 is reached on frame
    // 4, 0.65 on frame 7 and 0.95 on frame 10.
    Run(11);
    EXPECT_EQ(heard, "zero1 every1 every4 every7 every10 one10 ");
}

TEST_F(Times, GameTimeFollowsItsScaleAndRealTimeDoesNot)
{
    SetTimeScale(0.5f);
    Hear("game", Timer(1));
    Hear("real", Timer(1, Clock::Real));
    // 19 frames at half speed make 0.95 seconds of game time, the 50 stopped ones add nothing, and
    // frame 70 brings it past 1.
    Run(19);
    SetTimeScale(0);
    Run(50);
    SetTimeScale(1);
    Run(1);
    EXPECT_EQ(heard, "real10 game70 ");
}

TEST_F(Times, FramesCountUpdatePasses)
{
    Hear("a", Frames(0));
    Hear("b", Frames(2));
    Hear("c", NextFrame().FlatMap([](Unit) { return NextFrame(); }));
    Run(4);
    EXPECT_EQ(heard, "a1 c2 b3 ");
}

TEST_F(Times, DelaysThrottlesAndTimeouts)
{
    Subject<int> taps;
    Hear("late", taps.Delay(0.2));
    Hear("calm", taps.ThrottleFirst(0.35));
    std::string error;
    taps.Skip(100).Timeout(0.5).Subscribe({}, [&](const auto& e) { error = Describe(e); }).AddTo(stage);
    // The tap after frame 1 closes the throttle until 0.45, so the next to pass is that of frame
    // 5.
    for (int i = 0; i < 6; ++i) {
        Run(1);
        taps.OnNext(i);
    }
    EXPECT_EQ(heard, "calm1 late3 late4 late5 calm5 late6 ");
    EXPECT_EQ(error, "TimeoutException: The operation has timed out.");
}

TEST_F(Times, APhysicsStepHasItsOwnLength)
{
    std::vector<float> steps;
    EveryPhysicsStep().Subscribe([&](Unit) { steps.push_back(Time().delta); }).AddTo(stage);
    stage.Frame(0.05);
    EXPECT_EQ(steps, (std::vector<float>{0.02f, 0.02f}));
    EXPECT_FLOAT_EQ(Time().delta, 0.05f);
}

TEST(RunToEnd, TellsOfTheEndOfItsStreamButNotOfThatOfTheEngine)
{
    std::string heard;
    const auto hear = [&](const Stream<Unit>& stream) {
        stream.Subscribe([&](Unit) { heard += "value "; }, {}, [&] { heard += "end "; }).Detach();
    };
    // In an optional so that the engine can be shut down while the last stream is still waiting.
    std::optional<TestStage> stage(std::in_place);
    const auto early = RunToEnd(NextFrame());
    hear(early);
    stage->Frames(2);
    hear(early);
    EXPECT_EQ(heard, "value end value end ");
    hear(RunToEnd(Timer(10).ToUnit()));
    stage.reset();
    EXPECT_EQ(heard, "value end value end ");
}
