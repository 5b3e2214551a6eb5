#include <benchmark/benchmark.h>

#include "game/data/server/follow.h"
#include "game/data/server/home_stage.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

// One call of the game's own services, until its reply is stored.

using namespace Orvane;

namespace {

struct Game {
    TemporaryFolder folder;
    service::Services services{TestSettings(folder.path)};
    Device device{services};
    Game() { device.Start("device"); }
};

void Calls(benchmark::State& state, auto pack)
{
    Game game;
    for (auto _ : state) {
        state.PauseTiming();
        const auto request = pack(game.device);
        state.ResumeTiming();
        if (game.services.Answer(request).Status != 200) state.SkipWithError("refused");
    }
}

void Login(benchmark::State& state)
{
    Calls(state, [](Device& device) {
        device.LogIn();
        return device.Pack("/api/Login", Server::LoginRequest{device.ticket});
    });
}

void UpdateHomeStage(benchmark::State& state)
{
    Calls(state, [](Device& device) {
        return device.Pack("/api/UpdateHomeStage", Server::UpdateHomeStageRequest{"HST1000001"});
    });
}

void GetFollowAndFollowerList(benchmark::State& state)
{
    Calls(state, [](Device& device) {
        return device.Pack("/api/GetFollowAndFollowerList", Server::GetFollowAndFollowerListRequest{});
    });
}

void StartServices(benchmark::State& state)
{
    const TemporaryFolder folder;
    for (auto _ : state) service::Services services(TestSettings(folder.path));
}

BENCHMARK(Login)->Unit(benchmark::kMillisecond);
BENCHMARK(UpdateHomeStage)->Unit(benchmark::kMillisecond);
BENCHMARK(GetFollowAndFollowerList)->Unit(benchmark::kMillisecond);
BENCHMARK(StartServices)->Unit(benchmark::kMillisecond);

}
