/*
 * Measures what a player waits for when a menu opens: switching on a cloned menu and running the
 * next frame. Stage, progress and clone are prepared with the clock paused, and so is a first
 * frame, which keeps them out of the result. Each iteration builds its own stage and clone.
 */
#include <benchmark/benchmark.h>

#include "game/shop/pass/season_pass_menu.h"
#include "game/shop/shop_menu.h"
#include "game/state/progress.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

template<class Menu> void Open(benchmark::State& state, const char* address)
{
    for (auto _ : state) {
        state.PauseTiming();
        GameStage stage;
        EtcHelper::OverwriteNewSeasonPass({});
        gv::Instance().CurrentUser.Status.LV = 1;
        const auto menu = stage.Clone<Menu>(address);
        stage.Frame();
        state.ResumeTiming();
        menu->SetActive(true);
        stage.Frame();
    }
}

}

// A frame has 16 ms.
static void ShopOpens(benchmark::State& state) { Open<ShopMenu>(state, "Shop/ShopMenu"); }
BENCHMARK(ShopOpens)->Unit(benchmark::kMillisecond)->Iterations(5);

static void SeasonPassOpens(benchmark::State& state) { Open<SeasonPassMenu>(state, "SeasonPass/SeasonPassMenu"); }
BENCHMARK(SeasonPassOpens)->Unit(benchmark::kMillisecond)->Iterations(5);
