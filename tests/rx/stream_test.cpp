/*
 * Tests streams, subjects, properties and subscriptions by the text their subscribers write down.
 * Streams of ready values have said everything by the time Subscribe returns, so Heard can compare
 * them in one expression; subjects are fired by hand between the checks, which fixes the order of
 * events. Many cases act from inside a listener: they unsubscribe, subscribe, emit again or
 * destroy the source while a value is being delivered. The last ones cover what subscriptions hold
 * and how errors in subscribers and clean-up are logged.
 */
#include "engine/rx/stream.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/rx/combine.h"
#include "engine/rx/sequential.h"
#include "engine/rx/subject.h"

using namespace engine;

namespace {

// What a subscriber hears, as text: "1 2 |" is two values and the end, "1 !message" a value and an error.
struct Ear {
    std::string heard;
    // Declared after heard and so destroyed before it, since the subscriptions it holds write to
    // that string.
    Life life;

    template<class T> void Hear(const Stream<T>& stream)
    {
        stream
            .Subscribe([this](const T& value) { heard += Show(value) + " "; },
                       [this](const std::exception_ptr& error) { heard += "!" + MessageOf(error); },
                       [this] { heard += "|"; })
            .AddTo(life);
    }
    static std::string Show(Unit) { return "()"; }
    static std::string Show(const std::string& text) { return text; }
    static std::string Show(int number) { return std::to_string(number); }
    template<class A, class B> static std::string Show(const std::pair<A, B>& pair)
    {
        return Show(pair.first) + "-" + Show(pair.second);
    }
    static std::string Show(const std::vector<int>& list)
    {
        std::string text = "[";
        for (const int each : list) text += std::to_string(each) + ",";
        return text + "]";
    }
};

// Returns what arrived during the Subscribe call itself; the ear is gone afterwards, so a stream
// that waits for something would show up as cut short.
template<class T> std::string Heard(const Stream<T>& stream)
{
    Ear ear;
    ear.Hear(stream);
    return ear.heard;
}

Stream<int> Numbers(int to)
{
    std::vector<int> all;
    for (int i = 1; i <= to; ++i) all.push_back(i);
    return FromList(all);
}

InvalidOperationException Oops(const char* text) { return InvalidOperationException(text); }

}

TEST(Stream, OperatorsOverReadyValues)
{
    // Subscribed to by several cases below, each of which gets both values and the error from the
    // start. Retry(2) means two runs in total, hence 1 2 1 2 before the error. Catch steps in just
    // for the type it names.
    const auto fails = Numbers(2).Concat(Throw<int>(Oops("bad")));
    // Then waits for the end and continues from the last value, so 3 gives 13. Scan does not emit
    // its seed: 10 is first heard as 11. TakeWhileInclusive lets through the value that fails its
    // test, here 2. WhenAll collects the last value of each stream, while WaitAll is content with
    // one that has none.
    const std::pair<std::string, std::string> cases[] = {
        {Heard(Numbers(3).Map([](int n) { return n * 2; })), "2 4 6 |"},
        {Heard(Numbers(5).Filter([](int n) { return n % 2 == 1; }).Take(2)), "1 3 |"},
        {Heard(Numbers(3).FlatMap([](int n) { return Numbers(n); })), "1 1 2 1 2 3 |"},
        {Heard(Numbers(3).SequentialFlatten([](int n) { return Numbers(n); })), "1 1 2 1 2 3 |"},
        {Heard(Numbers(3).Then([](int n) { return Return(n + 10); })), "13 |"},
        {Heard(Empty<int>().Then([](int) { return Return(1); })), "|"},
        {Heard(Numbers(3).Pairwise()), "1-2 2-3 |"},
        {Heard(Numbers(3).ToList()), "[1,2,3,] |"},
        {Heard(Numbers(3).Scan<int>(10, [](const int& sum, const int& n) { return sum + n; })), "11 13 16 |"},
        {Heard(FromList<int>({1, 1, 2, 2, 1}).DistinctUntilChanged()), "1 2 1 |"},
        {Heard(Numbers(2).StartWith(0).Concat(Return(9))), "0 1 2 9 |"},
        {Heard(Empty<int>().DefaultIfEmpty(7)), "7 |"},
        {Heard(Numbers(3).Last()), "3 |"},
        {Heard(Numbers(1).Single()), "1 |"},
        {Heard(Numbers(2).Single()), "!the stream has more than one value"},
        {Heard(Empty<int>().Single()), "!the stream has no value"},
        {Heard(Numbers(4).TakeWhileInclusive([](int n) { return n < 2; })), "1 2 |"},
        {Heard(Numbers(4).Skip(2)), "3 4 |"},
        {Heard(fails), "1 2 !bad"},
        {Heard(fails.Catch<InvalidOperationException>([] { return Return(5); })), "1 2 5 |"},
        {Heard(fails.Catch<TimeoutException>([] { return Return(5); })), "1 2 !bad"},
        {Heard(fails.Retry(2)), "1 2 1 2 !bad"},
        {Heard(fails.Rethrow([](const Exception& e) { return FormatException(e.Message() + "!"); })), "1 2 !bad!"},
        {Heard(Numbers(2).Map([](int n) { return n == 2 ? throw Oops("mine") : n; })), "1 !mine"},
        {Heard(Merge(Numbers(2), Numbers(1))), "1 2 1 |"},
        {Heard(WhenAll<int>({Numbers(2), Numbers(3)})), "[2,3,] |"},
        {Heard(WhenAll<int>({})), "[] |"},
        {Heard(WaitAll(Numbers(2), Empty<std::string>())), "() |"},
        {Heard(WaitAll(Numbers(2), Throw<int>(Oops("one")))), "!one"},
    };
    int index = 0;
    for (const auto& [heard, expected] : cases) EXPECT_EQ(heard, expected) << "case " << index++;
}

TEST(Stream, RunsAfreshForEachSubscriptionAndNotBefore)
{
    int runs = 0;
    const auto stream = Defer([&] { return Return(++runs); });
    EXPECT_EQ(runs, 0);
    EXPECT_EQ(Heard(stream) + Heard(stream), "1 |2 |");
}

TEST(Stream, FinallyRunsOnceHoweverItEnds)
{
    std::string log;
    const auto watched = [&](const Stream<int>& stream) {
        // The f comes after the end signal, so the four runs below add v|f, !f, f and f; disposing
        // the third twice adds nothing more.
        return stream.Finally([&] { log += "f"; })
            .Subscribe([&](int) { log += "v"; }, [&](const auto&) { log += "!"; }, [&] { log += "|"; });
    };
    watched(Numbers(1)).Detach();
    watched(Throw<int>(Oops(""))).Detach();
    const auto running = watched(Never<int>());
    running.Dispose();
    running.Dispose();
    Subject<int> subject;
    watched(subject).Detach();
    subject.Dispose();  // silent, but what was held is released
    EXPECT_EQ(log, "v|f!fff");

    // The resource is already made when this throws, so Using has to release it and pass the error
    // on to the subscriber.
    const auto makeNothing = [](const Subscription&) -> Stream<int> { throw Oops("nothing"); };
    EXPECT_EQ(Heard(Using([&] { return Subscription::Of([&] { log += "r"; }); }, makeNothing)), "!nothing");
    EXPECT_EQ(log, "v|f!fffr");
}

TEST(Subject, DeliversInOrderWhileListenersComeGoAndRaise)
{
    Subject<int> subject;
    std::string log;
    Life life;
    Subscription second;
    subject
        .Subscribe([&](int n) {
            log += "a" + std::to_string(n);
            if (n == 1) {
                second.Dispose();
                subject.Subscribe([&](int m) { log += "d" + std::to_string(m); }).AddTo(life);
                subject.OnNext(2);
            }
        })
        .AddTo(life);
    second = subject.Subscribe([&](int n) { log += "b" + std::to_string(n); });
    subject.Subscribe([&](int n) { log += "c" + std::to_string(n); }).AddTo(life);

    // The first listener hears 1, ends b before its turn, adds d and sends 2, which a, c and d
    // receive inside the nested call. Then the outer delivery resumes with c1; d joined after 1
    // was sent and does not get it.
    subject.OnNext(1);
    EXPECT_EQ(log, "a1a2c2d2c1");
}

TEST(Subject, MayBeDestroyedByItsListenerAndCompletesTheOthers)
{
    // On the heap so that a listener can destroy it in the middle of OnNext. The ear behind that
    // listener misses the value and hears a completion, unlike Dispose, which ends listeners
    // silently.
    auto subject = std::make_unique<Subject<int>>();
    Ear ear;
    const auto first = subject->Subscribe([&](int) { subject.reset(); });
    ear.Hear(*subject);
    subject->OnNext(1);
    EXPECT_EQ(ear.heard, "|");

    auto result = std::make_unique<ResultSubject<int>>();
    Ear late;
    const auto second = result->Subscribe([&](int) { result.reset(); });
    late.Hear(*result);
    result->OnNext(1);
    EXPECT_EQ(late.heard, "|");
}

TEST(Stream, BeginsNothingMoreForWhoHasLeft)
{
    Subject<int> source;
    Subscription running;
    int begun = 0;
    // Leaves while the operator is still asking for the inner stream; if that stream were
    // subscribed to afterwards, Start would raise begun.
    const auto leave = [&](int) {
        running.Dispose();
        return Start([&] { return ++begun; });
    };
    for (const auto& chain : {source.FlatMap(leave), source.SwitchMap(leave)}) {
        running = chain.Subscribe();
        source.OnNext(1);
    }
    EXPECT_EQ(begun, 0);
}

TEST(Subject, TellsLateSubscribersHowItEnded)
{
    Subject<int> done, failed;
    done.OnCompleted();
    failed.OnError(std::make_exception_ptr(Oops("gone")));
    ResultSubject<int> result;
    result.OnNext(4);
    // The first value has already completed the result, so 5 is ignored and late subscribers get 4
    // and the end.
    result.OnNext(5);
    EXPECT_EQ(Heard<int>(done) + Heard<int>(failed) + Heard<int>(result), "|!gone4 |");
}

TEST(Property, TellsTheCurrentValueThenChanges)
{
    Property<int> property(1);
    Ear ear;
    ear.Hear(property);
    property.Set(1);
    property.Set(2);
    property.SetAndNotify(2);
    EXPECT_EQ(ear.heard, "1 2 2 ");

    ReadOnlyProperty<int> twice(property.Map([](int n) { return n * 2; }));
    property.Set(5);
    EXPECT_EQ(twice.Value(), 10);

    std::string heard;  // by one who corrects what it hears first
    property
        .Subscribe([&](int n) {
            heard += std::to_string(n);
            // Set from inside the first notification, while Subscribe has not yet returned: 6 has
            // to arrive once, after 5.
            if (n == 5) property.Set(6);
        })
        .AddTo(ear);
    EXPECT_EQ(heard, "56");

    const ReadOnlyProperty<int> first(property.First());  // its source has ended
    int got = 0;
    first.Subscribe([&](int n) { got = n; }).Detach();
    EXPECT_EQ(got, 6);
}

TEST(Combine, OfEventsThatComeOneByOne)
{
    Subject<int> a, b, end;
    Ear latest, until, race, chosen;
    latest.Hear(
        CombineLatest<int, int>(a, b).Map([](const auto& both) { return std::get<0>(both) * 10 + std::get<1>(both); }));
    until.Hear(a.TakeUntil(end));
    race.Hear(Race<int>({a, b}));
    chosen.Hear(a.SwitchMap([&](int n) { return b.Map([n](int m) { return n * 100 + m; }); }));

    // The pairs in latest begin when both sides have spoken and use the newest of each: 2 and 1
    // give 21. The race sticks to b, which spoke first. In chosen, b counts from the latest a on,
    // so 3 after a's 2 gives 203, and the 1 before it is lost.
    b.OnNext(1);
    a.OnNext(2);
    b.OnNext(3);
    a.OnNext(4);
    end.OnNext(0);
    b.OnNext(5);
    a.OnNext(6);
    EXPECT_EQ(latest.heard, "21 23 43 45 65 ");
    EXPECT_EQ(until.heard, "2 4 |");
    EXPECT_EQ(race.heard, "1 3 5 ");
    EXPECT_EQ(chosen.heard, "203 405 ");

    // A value that brings the next one is the older of the two.
    std::string heard;
    Subject<int> choice;
    choice.SwitchMap([&](int n) { return b.StartWith(n); })
        .Subscribe([&](int n) {
            heard += std::to_string(n);
            if (n == 1) choice.OnNext(2);
        })
        .AddTo(chosen);
    // 1 is heard while its inner stream is still being started, and the listener then chooses 2.
    // The older stream must not go on to b when that call returns, or 7 could be heard twice.
    choice.OnNext(1);
    b.OnNext(7);
    EXPECT_EQ(heard, "127");
}

TEST(SequentialFlatten, StartsEachInnerStreamWhenTheOneBeforeHasCompleted)
{
    Subject<int> source;
    std::vector<std::unique_ptr<Subject<int>>> inner;
    for (int i = 0; i < 3; ++i) inner.push_back(std::make_unique<Subject<int>>());
    std::string started;
    Ear ear;
    ear.Hear(source.SequentialFlatten([&](int n) {
        started += std::to_string(n);
        return Stream<int>(*inner[static_cast<std::size_t>(n)]);
    }));
    source.OnNext(0);
    source.OnNext(1);
    source.OnNext(2);
    // The source ends while 1 and 2 are still queued; the completion is held back until their
    // streams are done.
    source.OnCompleted();
    EXPECT_EQ(started, "0");
    inner[0]->OnNext(7);
    inner[0]->OnCompleted();
    inner[1]->OnCompleted();
    EXPECT_EQ(started, "012");
    inner[2]->OnNext(8);
    inner[2]->OnCompleted();
    EXPECT_EQ(ear.heard, "7 8 |");

    // A hundred thousand streams that are ready at once must not nest.
    EXPECT_EQ(Heard(Numbers(100000).SequentialFlatten([](int n) { return Return(n); }).Last()), "100000 |");
}

TEST(Subscription, SubscribersMistakesAreLoggedAndGoOn)
{
    std::string log;
    const auto before = SetLogSink([&](LogLevel, std::string_view text) { log += std::string(text) + ";"; });
    Subject<int> subject;
    int heard = 0;
    const auto running = subject.Subscribe([&](int n) {
        ++heard;
        if (n == 1) throw Oops("slip");
    });
    subject.OnNext(1);
    subject.OnNext(2);
    SetLogSink(before);
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(log, "subscriber: InvalidOperationException: slip;");
}

TEST(Subscription, ReleasesWhatItsFunctionsHoldWhenItEnds)
{
    const auto held = std::make_shared<int>(0);
    Subject<int> subject;
    // The count includes the copy inside the listener; it drops to 1 on Dispose although the
    // handle itself is still alive.
    const auto running = subject.Subscribe([held](int) {});
    EXPECT_EQ(held.use_count(), 2);
    running.Dispose();
    EXPECT_EQ(held.use_count(), 1);
}

TEST(Life, EndsAllTogetherAndWhatComesTooLate)
{
    std::string log;
    const auto before = SetLogSink([&](LogLevel, std::string_view text) { log += text; });
    Life life;
    Subscription::Of([] { throw Oops("-"); }).AddTo(life);
    Never<int>().Finally([] { throw Oops("-"); }).Subscribe().AddTo(life);
    Subscription::Of([&] { log += "1"; }).AddTo(life);
    // Clear ends what is held but leaves the life open for more, whereas a subscription added
    // after Dispose is ended on the spot. The two clean-ups that throw are logged and do not keep
    // the third from running.
    life.Clear();
    SetLogSink(before);
    EXPECT_EQ(std::exchange(log, ""),
              "subscriber: InvalidOperationException: -subscriber: InvalidOperationException: -1");
    const auto kept = Subscription::Of([&] { log += "2"; });
    kept.AddTo(life);
    life.Dispose();
    Subscription::Of([&] { log += "3"; }).AddTo(life);
    kept.Dispose();
    EXPECT_EQ(log, "23");

    // Assigning ends the former subscription, whose clean-up destroys the very object being
    // assigned to.
    auto serial = std::make_unique<SerialSubscription>();
    *serial = Subscription::Of([&] { serial.reset(); });
    *serial = Subscription();
    EXPECT_FALSE(serial);
}
