/*
 * Tests coroutines that await streams, on a screen whose subjects are fired by hand. A flow does
 * nothing until it is subscribed to, then runs to its first wait, and from there a subject's
 * OnNext carries it on from inside that call. What its locals and its subscriber notice goes into
 * one log, so a single string shows both what happened and in which order.
 */
#include "engine/rx/flow.h"

#include <gtest/gtest.h>

#include "engine/rx/subject.h"

using namespace engine;

namespace {

// Writes when it is destroyed, which makes the moment a flow lets go of its locals visible in the
// log.
struct Noted {
    std::string& log;
    const char* text;
    ~Noted() { log += text; }
};

struct Screen {
    std::string log;
    Subject<int> taps;
    Subject<Unit> loaded;
    Life life;

    Flow<int> Play(int start)
    {
        const Noted held{log, "released "};
        const int first = co_await taps;
        co_await loaded;
        // Taps below 11 pass without waking the flow, so 3 is ignored and 20 gives 100 + 1 + 20 =
        // 121.
        const int second = co_await taps.Filter([](int n) { return n > 10; });
        co_return start + first + second;
    }
    Flow<Unit> Outer()
    {
        const int sum = co_await Play(100);
        log += std::to_string(sum) + " ";
    }
    Flow<Unit> Recover()
    {
        try {
            co_await Throw<int>(FormatException("bad"));
        } catch (const FormatException& e) {
            log += "caught " + e.Message() + " ";
        }
        // An empty stream has no value to hand back, so the flow ends here with a completion and
        // no value.
        co_await Empty<int>();
        log += "never";
    }
    Flow<int> Count(int to)
    {
        int sum = 0;
        for (int i = 0; i < to; ++i) sum += co_await Return(1);
        co_return sum;
    }
    Flow<Unit> Fail()
    {
        co_await loaded;
        throw InvalidOperationException("broken");
    }
    Flow<Unit> EndMyself()
    {
        const Noted held{log, "released "};
        co_await taps;
        // Ends the flow that is running this line; the code goes on until the next co_await, where
        // it is destroyed instead of starting anything.
        life.Dispose();
        log += "runs on ";
        co_await Start([this] { log += "never "; });
    }
    Stream<int> Deferred()
    {
        return EndWith(life, Defer([this] { return Play(0); }));
    }

    template<class T> Subscription Hear(const Stream<T>& stream)
    {
        return stream.Subscribe([this](const T&) { log += "value "; },
                                [this](const std::exception_ptr& e) { log += "!" + MessageOf(e); },
                                [this] { log += "|"; });
    }
};

}

TEST(Flow, TakesItsStepsInOrderAndReleasesBeforeItTells)
{
    Screen screen;
    const auto running = screen.Hear<Unit>(screen.Outer());
    screen.taps.OnNext(1);
    screen.taps.OnNext(2);  // busy with loading: lost
    screen.loaded.OnNext();
    screen.taps.OnNext(3);
    EXPECT_EQ(screen.log, "");
    screen.taps.OnNext(20);
    EXPECT_EQ(screen.log, "released 121 value |");
    EXPECT_FALSE(screen.taps.HasObservers());
}

TEST(Flow, DroppedMeansDestroyedWithAllItHolds)
{
    Screen screen;
    const auto running = screen.Hear<Unit>(screen.Outer());
    screen.taps.OnNext(1);
    running.Dispose();
    EXPECT_EQ(screen.log, "released ");
    EXPECT_FALSE(screen.loaded.HasObservers());

    // A source that vanishes without a word frees the flow too.
    const auto waiting = screen.Hear<int>(screen.Play(1));
    screen.taps.Dispose();
    EXPECT_EQ(screen.log, "released released ");
}

TEST(Flow, EndsQuietlyWithItsObject)
{
    Screen screen;
    Screen other;
    other.Hear<int>(screen.Play(1)).Detach();
    other.Hear<int>(screen.Deferred()).Detach();
    // Made but not begun: had its body run, a third release would show in the log.
    const auto late = screen.Play(2);
    const auto lateDeferred = screen.Deferred();
    screen.life.Dispose();
    EXPECT_EQ(screen.log, "released released ");
    EXPECT_EQ(other.log, "||");
    other.Hear<int>(late).Detach();
    other.Hear<int>(lateDeferred).Detach();
    other.Hear<int>(screen.Play(3)).Detach();
    EXPECT_EQ(other.log, "|||||");
    EXPECT_EQ(screen.log, "released released ");
}

TEST(Flow, MayEndItselfFromInside)
{
    Screen screen;
    screen.Hear<Unit>(screen.EndMyself()).Detach();
    screen.taps.OnNext(1);
    EXPECT_EQ(screen.log, "runs on released |");

    Screen second;
    Subscription running;
    running = second.Hear<Unit>(second.Outer());
    // Subscribed after the flow, so the flow has already moved on to loaded when it is dropped.
    const auto breaker = second.taps.Subscribe([&](int) { running.Dispose(); });
    second.taps.OnNext(1);
    EXPECT_EQ(second.log, "released ");
}

TEST(Flow, CatchesErrorsAndEndsQuietlyWithoutAValue)
{
    Screen screen;
    screen.Hear<Unit>(screen.Recover()).Detach();
    EXPECT_EQ(screen.log, "caught bad |");
    screen.log.clear();
    screen.Hear<Unit>(screen.Fail()).Detach();
    screen.loaded.OnNext();
    EXPECT_EQ(screen.log, "!broken");
}

TEST(Flow, LoopsOverReadyValuesWithoutStackAndRunsOnce)
{
    Screen screen;
    int sum = 0;
    // Awaits values that are there at once; resuming by nested calls would use up stack in each of
    // the 200000 rounds.
    const auto flow = screen.Count(200000);
    flow.Subscribe([&](int n) { sum = n; }).Detach();
    EXPECT_EQ(sum, 200000);
    screen.Hear<int>(flow).Detach();
    EXPECT_EQ(screen.log, "!a flow runs once; wrap the call in Defer");
}
