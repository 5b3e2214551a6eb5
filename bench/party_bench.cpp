#include <benchmark/benchmark.h>

#include "tests/enemies/course.h"

using namespace Orvane;

// A step of the run with as many parties, which change lanes and jump all the time. Three more should cost less than
// 50 µs.
static void StepOfParties(benchmark::State& state)
{
    EnemyCourse course;
    course.Pass(1s);
    RunMember::Spawn();
    for (int i = 1; i < state.range(0); ++i) {
        course.Run().Netplay().Instantiate("Templates/InGame/Player", {}, {}, RunMember::Party());
    }
    course.Pass(0.5s);
    course.member->SetUp();
    RunMember::Start();
    auto& events = course.Run().Events;
    int step = 0;
    for (auto _ : state) {
        using enum InGameEvents::InputDirection;
        if (++step % 40 == 0) events.SwipeEvent.OnNext(step % 160 < 80 ? Left : Right);
        if (step % 60 == 0) events.JumpEvent.OnNext();
        course.Frame(0.02);
    }
}
BENCHMARK(StepOfParties)->Arg(1)->Arg(4)->Unit(benchmark::kMicrosecond)->Iterations(3000);
