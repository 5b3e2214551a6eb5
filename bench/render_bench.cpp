#include <benchmark/benchmark.h>

#include <vector>

#include "engine/render/figure.h"
#include "engine/render/painter.h"
#include "engine/render/screen.h"
#include "engine/render/text_block.h"

using namespace engine;

// A full menu in memory: a sky, a panel and 12 rows with 24 widgets each, 300 in all. It has 6 ms.
static void DrawFullMenu(benchmark::State& state)
{
    const auto screen = Screen::InMemory(750, 1334);
    std::vector<TextBlock> texts;
    for (int i = 0; i < 12; ++i) {
        for (int j = 0; j < 8; ++j) {
            texts.emplace_back("空の王国 " + std::to_string(i * 8 + j), TextFormat{.style = j ? "text-small" : "text"});
        }
    }
    const auto frame = [&] {
        Painter& painter = screen->Begin({1, 1, 1, 1});
        painter.Panel("screen", {0, 0, 750, 1334});
        painter.Panel("panel", {24, 24, 702, 1286});
        painter.Panel("button-main", {225, 1210, 300, 90});
        static constexpr const char* icons[] = {"sword", "shield", "heart", "star", "orb", "gold", "clock", "gift"};
        for (int i = 0; i < 12; ++i) {
            const float y = 40.0f + 96 * i;
            painter.Panel("row", {40, y, 670, 88});
            for (int j = 0; j < 8; ++j) {
                const float x = 48.0f + 82 * j;
                painter.Icon(icons[j], {x, y + 4, 48, 48});
                painter.Panel(j % 2 ? "gauge" : "badge", {x, y + 56, 74, 26});
                painter.Text(texts[i * 8 + j], {x, y + 40});
            }
        }
        screen->End();
    };
    frame();  // draws everything once
    for (auto _ : state) frame();
}
BENCHMARK(DrawFullMenu)->Unit(benchmark::kMillisecond);

static void ShapeText(benchmark::State& state)
{
    const TextFormat format{.box = {600, 0}};
    for (auto _ : state) {
        benchmark::DoNotOptimize(
            TextBlock("空の王国では、<color=coral>雲の上</color>を走って「風の実」を集めます。", format));
    }
}
BENCHMARK(ShapeText)->Unit(benchmark::kMicrosecond);

// Six heroes that run, each of nine turned parts.
static void DrawRunningFigures(benchmark::State& state)
{
    const auto screen = Screen::InMemory(750, 1334);
    float time = 0;
    for (auto _ : state) {
        Painter& painter = screen->Begin({1, 1, 1, 1});
        for (int i = 0; i < 6; ++i) painter.Figure(FigurePose("sora", "run", time), {120.0f + 100 * i, 600}, 200);
        time += 0.016f;
        screen->End();
    }
}
BENCHMARK(DrawRunningFigures)->Unit(benchmark::kMillisecond);
