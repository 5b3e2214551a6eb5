#include <benchmark/benchmark.h>

#include "engine/app/engine.h"
#include "engine/object/template.h"
#include "engine/render/painter.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "game/shop/gacha/gacha_door.h"

using namespace Orvane;

namespace {

// Frames of a draw's staging, from the closing door to the washing lines, in one of its ways. Each has 8 ms.
void StageADraw(benchmark::State& state, DashStatus way)
{
    Engine engine;
    const auto screen = Screen::InMemory(750, 1334);
    const auto frame = [&] {
        engine.Tick(1.0 / 60);
        Display::Current().DrawTo(screen->Begin(Color::Black));
        screen->End();
    };
    const auto door = Instantiate("Gacha/GachaDoor").Get<GachaDoor>();
    GachaResults results(10);
    results[4] = {true, Rarity::SSR, Rarity::R};
    bool isOver = true;
    Life life;
    const auto step = [&] {
        if (isOver) {
            isOver = false;
            door->Leave();
            door->Initialize({DoorStatus::Gold, way, results})
                .Subscribe([&](const GachaResults&) { isOver = true; })
                .AddTo(life);
        }
        if (const auto tap = door->Self().Find("SecondDoorTap"); tap->IsActive()) tap->Get<Button>()->Click();
        frame();
    };
    do step();  // once, so that all is drawn
    while (!isOver);
    for (auto _ : state) step();
}

}

BENCHMARK_CAPTURE(StageADraw, Stumbling, DashStatus::Koke)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(StageADraw, Promotion, DashStatus::Syokaku)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(StageADraw, Rocket, DashStatus::Rocket)->Unit(benchmark::kMillisecond);
