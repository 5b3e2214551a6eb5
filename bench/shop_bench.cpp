#include <benchmark/benchmark.h>

#include "game/data/helpers/progress.h"
#include "game/shop/pass/season_pass_menu.h"
#include "game/shop/shop_menu.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

// A frame has 16 ms.
template<class Menu> static void MenuOpens(benchmark::State& state, const char* address)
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
BENCHMARK_CAPTURE(MenuOpens<ShopMenu>, Shop, "Shop/ShopMenu")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(MenuOpens<SeasonPassMenu>, SeasonPass, "SeasonPass/SeasonPassMenu")
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);
