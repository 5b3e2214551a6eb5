/*
 * Measures the engine's basics one by one: update hooks, cloning and destroying entities, reading
 * JSON, and awaiting or passing on events. The types in ground are the small components, rows and
 * coroutines which the benchmarks feed to it. A benchmark with entities creates its Engine before
 * it touches the World. Preparations stay out of the figures: they come before the loop, or while
 * the clock is paused, or outside a span that is timed by hand.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/app/engine.h"
#include "engine/core/json.h"
#include "engine/rx/flow.h"

// What everything else stands on.

using namespace engine;

namespace ground {

// Does next to nothing in its hook, so that the cost of calling it is what shows.
class Busy : public Component {
public:
    int count = 0;

private:
    void OnUpdate() override { ++count; }
};

// Has the kinds of field that a clone must deal with: text, numbers, and references to an entity
// and a component.
class Wired : public Component {
public:
    std::string name;
    float speed = 1;
    Vector3 aim;
    Ref<Entity> target;
    Ref<Wired> other;
};

// ReadTwentyThousandRows fills it by position, so a change in the order of the fields must be made
// there too.
struct Row {
    std::string ID;
    std::string Name;
    int Level = 0;
    float Rate = 0;
    std::int64_t Price = 0;
    std::vector<int> Steps;
    bool Open = false;
};

// C++ of itself can't list a type's fields, so they are named here again; a new field above
// belongs in its list too.
FIELDS(Busy)
FIELDS(Wired, name, speed, aim, target, other)
FIELDS(Row, ID, Name, Level, Rate, Price, Steps, Open)

struct Owner {
    Life life;
    Subject<int> events;
    // Each value is there before it is awaited, so this shows the bare cost of co_await.
    // Ready(1000) gives 1000.
    Flow<int> Ready(int times)
    {
        int sum = 0;
        for (int i = 0; i < times; ++i) sum += co_await Return(1);
        co_return sum;
    }
    // Never ends by itself: each event resumes it, and it goes back to waiting for the next.
    Flow<Unit> Events()
    {
        for (;;) co_await events;
    }
};

}

using namespace ground;

static void TenThousandUpdateHooks(benchmark::State& state)
{
    Engine engine;
    auto& root = World::Current().NewEntity("root");
    for (int i = 0; i < 10000; ++i) World::Current().NewEntity("busy", &root).Add<Busy>();
    // One whole tick goes first, so that work done only once for new components isn't measured.
    engine.Tick(0.01);
    for (auto _ : state) World::Current().Run(Hook::Update);
}
BENCHMARK(TenThousandUpdateHooks)->Unit(benchmark::kMicrosecond);

static void CloneThirtyEntitiesWithSixtyComponents(benchmark::State& state)
{
    Engine engine;
    auto* original = World::NewDetached("screen");
    // With the root these are 30 entities, and two Wired on each make 60 components.
    for (int i = 0; i < 29; ++i) World::NewDetached("part", original);
    original->Visit([&](const Entity& entity) {
        for (int i = 0; i < 2; ++i) {
            const auto wired = const_cast<Entity&>(entity).Add<Wired>();
            // Both references lead back into the tree that is cloned, not out of it.
            wired->target = original->Children().back();
            wired->other = original->Get<Wired>();
        }
    });
    for (auto _ : state) {
        // Only Clone lies between the two readings. With UseManualTime the library counts what
        // SetIterationTime is told, and so neither Destroy nor the tick.
        const auto before = std::chrono::steady_clock::now();
        auto& copy = World::Current().Clone(*original);
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - before).count());
        copy.Destroy();  // the next one is made of its memory
        engine.Tick(0.01);
    }
    // Detached entities belong to no World, so the original is freed by hand after its last clone.
    World::FreeDetached(original);
}
BENCHMARK(CloneThirtyEntitiesWithSixtyComponents)->Unit(benchmark::kMicrosecond)->UseManualTime();

static void DestroyTwentyThousandEntitiesWithFortyThousandComponents(benchmark::State& state)
{
    Engine engine;
    for (auto _ : state) {
        state.PauseTiming();
        auto& root = World::Current().NewEntity("root");
        for (int i = 0; i < 20000; ++i) {
            auto& entity = World::Current().NewEntity("part", &root);
            entity.Add<Wired>();
            entity.Add<Wired>();
        }
        state.ResumeTiming();
        root.Destroy();
        // No tick runs here, so the sweep is called directly and its time counts together with
        // that of Destroy.
        World::Current().Sweep();
    }
}
BENCHMARK(DestroyTwentyThousandEntitiesWithFortyThousandComponents)->Unit(benchmark::kMillisecond);

static void ReadTwentyThousandRows(benchmark::State& state)
{
    // 400 rows, read 50 times in each iteration, make the twenty thousand. Their Japanese names
    // make the reader meet characters of several bytes.
    std::vector<Row> rows(400);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i] = {"CHR" + std::to_string(1000000 + i),
                   "雲の上を走る者たちの名前と、その長い説明の文章がここに入る。さらに続く文章。",
                   static_cast<int>(i),
                   0.25f,
                   123456789,
                   {1, 2, 3, 4, 5, 6, 7, 8},
                   true};
    }
    const auto text = ToJson(rows);
    for (auto _ : state) {
        for (int file = 0; file < 50; ++file) benchmark::DoNotOptimize(FromJson<std::vector<Row>>(text));
    }
    // Megabytes read in one iteration, not in a second: a text of 100,000 bytes would show as 5.
    state.counters["MB"] = static_cast<double>(text.size()) * 50 / 1e6;
}
BENCHMARK(ReadTwentyThousandRows)->Unit(benchmark::kMillisecond);

static void AwaitAReadyValue(benchmark::State& state)
{
    Owner owner;
    for (auto _ : state) owner.Ready(1000).Subscribe().Detach();
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(AwaitAReadyValue)->Unit(benchmark::kMicrosecond);

static void AwaitAnEvent(benchmark::State& state)
{
    Owner owner;
    // Subscribed once, before the loop, so that the coroutine is already waiting when the first
    // event comes.
    owner.Events().Subscribe().Detach();
    for (auto _ : state) owner.events.OnNext(1);
}
BENCHMARK(AwaitAnEvent);

static void AnEventThroughFilterAndMapToTenSubscribers(benchmark::State& state)
{
    Owner owner;
    int sum = 0;
    for (int i = 0; i < 10; ++i) {
        owner.events.Filter([](int n) { return n > 0; })
            .Map([](int n) { return n * 2; })
            .Subscribe([&sum](int n) { sum += n; })
            .AddTo(owner);
    }
    for (auto _ : state) owner.events.OnNext(1);
    // Each event adds 2 for each of the ten subscribers, so 20. Using the sum keeps the compiler
    // from dropping that work.
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(AnEventThroughFilterAndMapToTenSubscribers);
