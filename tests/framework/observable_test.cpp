/*
 * These tests follow streams over simulated frames and compare one string that records what was
 * heard, in order. Hear subscribes and appends each value with its frame number, "!" and the
 * message for an error, and "|" for the end. The stage moves frames and time on by hand, so the
 * expected strings fix the frame in which something happens as well as the order among
 * subscribers.
 */
#include "framework/rx/observable.h"

#include <gtest/gtest.h>

#include "framework/rx/alarm.h"
#include "tests/support/test_stage.h"

using namespace Brindle;

namespace {

struct Operators : testing::Test {
    std::string heard;  // outlives what writes to it
    TestStage stage;
    template<class T> Subscription Hear(const Stream<T>& stream)
    {
        return stream.Subscribe(
            [this](const T& value) { heard += Text(value) + "@" + std::to_string(Time().frame) + " "; },
            [this](const std::exception_ptr& e) { heard += "!" + MessageOf(e); }, [this] { heard += "|"; });
    }
    // A Unit has no text, so it shows up as the bare frame, such as "@1 ".
    static std::string Text(Unit) { return ""; }
    static std::string Text(std::int64_t n) { return std::to_string(n); }
};

}

TEST_F(Operators, PollingSaysChangesFromTheFirstTickOn)
{
    int value = 1;
    const auto a = Hear(Observable::ObserveEveryValueChanged([&] { return value; }));
    const auto b = Hear(Observable::WaitForTrue([&] { return value == 1; }));
    EXPECT_EQ(heard, "");
    // The first tick reports the value even though nothing changed yet, and the repeated 2 in
    // frame 3 is silent. WaitForTrue speaks again in frame 4, when its condition has become true
    // once more.
    for (const int next : {1, 2, 2, 1}) {
        value = next;
        stage.Frame();
    }
    EXPECT_EQ(heard, "1@1 @1 2@2 1@4 @4 ");
}

TEST_F(Operators, IfAsksAtSubscriptionAndEndsItsBranchWithIt)
{
    bool first = true;
    Subject<int> branch;
    // The condition is asked for each subscriber: the first gets the branch, the second finds
    // false and hears 7 at once.
    const auto choice = Observable::If([&] { return std::exchange(first, false); }, [&] { return Stream<int>(branch); },
                                       [] { return Return(7); });
    const auto one = Hear(choice), two = Hear(choice);
    branch.OnNext(3);
    one.Dispose();
    branch.OnNext(4);
    EXPECT_EQ(heard, "7@0 |3@0 ");
    EXPECT_FALSE(branch.HasObservers());
}

TEST_F(Operators, OnMainThreadStartsOnTheNextPassIfSomebodyStillWants)
{
    int starts = 0;
    const auto work = Observable::OnMainThread<int>([&](const auto& observer) {
        // Had the disposed subscription been started as well, "one" would have been the second
        // start and received the error.
        if (++starts == 2) throw InvalidOperationException("no");
        observer->Next(5);
        observer->End();
    });
    const auto dropped = Hear(work);
    dropped.Dispose();
    const auto one = Hear(work), two = Hear(work);
    EXPECT_EQ(starts, 0);
    stage.Frame();
    EXPECT_EQ(heard, "5@1 |!no");
}

TEST_F(Operators, ReferencesCountAsGivenAlsoWhenTheirObjectIsGone)
{
    const Ref<Entity> gone(&stage.World().NewEntity("gone"));
    // The reference outlives its entity but is not empty, and the filters go by that: it passes
    // IsNotNull, while the default reference passes IsNull.
    gone->DestroyNow();
    Subject<Ref<Entity>> source;
    const auto given = Hear(Observable::IsNotNull(source).To(1)), missing = Hear(Observable::IsNull(source).To(0));
    source.OnNext(gone);
    source.OnNext({});
    EXPECT_EQ(heard, "1@0 0@0 ");
}

TEST_F(Operators, UsingEndsItsResourceOnceWithTheStreamThatUsesIt)
{
    int living = 0;
    const auto take = [&] {
        ++living;
        return Subscription::Of([&] { --living; });
    };
    Subject<int> work;
    // Each subscription takes its own resource, hence two living ones. Disposing "kept" after its
    // stream has completed must not release again, or the count would fall below zero.
    const auto use = Observable::Using(take, [&](const Subscription&) { return Stream<int>(work); });
    const auto dropped = Hear(use), kept = Hear(use);
    EXPECT_EQ(living, 2);
    dropped.Dispose();
    EXPECT_EQ(living, 1);
    work.OnCompleted();
    kept.Dispose();
    EXPECT_EQ(living, 0);
}

TEST_F(Operators, AlarmsGoByGameTimeAndByFrames)
{
    SetTimeScale(0.5f);
    const auto timer = Hear(Alarm::Timer(1.5f).To(1)), soon = Hear(Alarm::Timer(0).To(0));
    const auto beats = Hear(Alarm::Snooze(0, 1).Take(2).Map([](std::int64_t n) { return n + 10; }));
    EXPECT_EQ(heard, "");
    // At half speed a frame of 0.1 s is 0.05 s of game time, so 1.5 s take 30 frames and the
    // second beat comes 20 frames after the first.
    for (int i = 0; i < 40; ++i) stage.Frame(0.1);
    EXPECT_EQ(heard, "0@1 |10@1 11@21 |1@30 |");
    SetTimeScale(1);

    heard.clear();
    // Counting starts after frame 40. Delay(0) fires in the first frame to come, while NextFrame
    // agrees with Delay(1) and fires in the one after it.
    const auto next = Hear(Alarm::NextFrame().To(9)), first = Hear(Alarm::Delay(0).To(0)),
               second = Hear(Alarm::Delay(1).To(1)), third = Hear(Alarm::Delay(2).To(2));
    stage.Frames(3);
    EXPECT_EQ(heard, "0@41 |9@42 |1@42 |2@43 |");
}

TEST_F(Operators, AlarmsAfterEachValueRunSideBySide)
{
    Subject<int> source;
    const auto a = Hear(AlarmExtensions::Timer<int>(source, 1));
    source.OnNext(0);
    for (int i = 0; i < 2; ++i) stage.Frame(0.1);
    // The second value arrives two frames later and gets its own second, so they end in frames 10
    // and 12. The end of the source is passed on after the last of them.
    source.OnNext(0);
    source.OnCompleted();
    for (int i = 0; i < 12; ++i) stage.Frame(0.1);
    EXPECT_EQ(heard, "0@10 0@12 |");
    EXPECT_THROW((void)Alarm::Delay(-1), ArgumentOutOfRangeException);
}
