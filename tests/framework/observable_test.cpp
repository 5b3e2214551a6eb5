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

TEST_F(Operators, AlarmsAfterEachValueRunSideBySide)
{
    Subject<int> source;
    const auto a = Hear(AlarmExtensions::Timer<int>(source, 1));
    source.OnNext(0);
    for (int i = 0; i < 2; ++i) stage.Frame(0.1);
    source.OnNext(0);
    source.OnCompleted();
    for (int i = 0; i < 12; ++i) stage.Frame(0.1);
    EXPECT_EQ(heard, "0@10 0@12 |");
    EXPECT_THROW((void)Alarm::Delay(-1), ArgumentOutOfRangeException);
}
