#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/core/stop_watch.h"
#include "engine/render/canvas.h"
#include "engine/render/painter.h"
#include "engine/ui/display.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/run/run_coordinator.h"
#include "tools/runner/quest_run.h"

using namespace engine;
using namespace Orvane;

namespace {

struct Frames {
    int count = 0;
    double sum = 0, most = 0;

    void Add(double milliseconds)
    {
        ++count;
        sum += milliseconds;
        most = std::max(most, milliseconds);
    }
    double Mean() const { return sum / std::max(count, 1); }
};

// The first quest with its boss, from the first frame to the last, as a person plays it. Each frame is drawn; it has
// 8 ms, also in a rush, and none may take more than 25.
void PlayAndDraw(benchmark::State& state)
{
    const auto canvas = Canvas::InMemory(750, 1334);
    Painter painter(*canvas, 1);
    Frames loading, run, rush;
    for (auto _ : state) {
        const auto draw = [&] {
            const WorkWatch watch;
            canvas->Begin(Color::Black);
            Display::Current().DrawTo(painter);
            const double taken = watch.Milliseconds();
            const auto staging = AlloutDirection::TryInstance();
            const bool isRunning = RunCoordinator::TryInstance() && RunCoordinator::Instance().WasRunning.Value();
            (!isRunning ? loading : staging && staging->IsRush() ? rush : run).Add(taken);
        };
        tools::Play({.quest = "QST1000001", .level = 3}, {.eachFrame = draw});
    }
    state.counters["run"] = run.Mean();
    state.counters["rush"] = rush.Mean();
    state.counters["longest"] = std::max(run.most, rush.most);
    state.counters["longest before"] = loading.most;
}

}

BENCHMARK(PlayAndDraw)->Unit(benchmark::kSecond)->Iterations(1);
