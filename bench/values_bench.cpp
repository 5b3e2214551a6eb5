#include <benchmark/benchmark.h>

#include "engine/core/date_time.h"
#include "engine/core/text.h"

using namespace engine;

namespace {

// What a counter on the screen does in each frame.
void FormatANumber(benchmark::State& state)
{
    int value = 1234567;
    for (auto _ : state) benchmark::DoNotOptimize(Format("残り{0:#,0}回 ×{1:F2}", ++value, 1.25f));
}
BENCHMARK(FormatANumber);

// The tables keep dates as text, and these are read at each look.
void ReadADate(benchmark::State& state)
{
    for (auto _ : state) benchmark::DoNotOptimize(DateTime::Parse("2024/04/01 09:05:00"));
}
BENCHMARK(ReadADate);

void WriteADate(benchmark::State& state)
{
    const DateTime time(2024, 4, 1, 9, 5, 0);
    for (auto _ : state) benchmark::DoNotOptimize(time.ToString("yyyy/MM/dd HH:mm"));
}
BENCHMARK(WriteADate);

}
