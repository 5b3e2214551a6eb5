#include <benchmark/benchmark.h>

#include "game/data/server/events.h"
#include "game/data/server/follow.h"
#include "game/data/server/home_stage.h"
#include "service/game/rankings.h"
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

// Among 10,000 players, the caller in their middle.
void CrowdTheRankings(Game& game)
{
    service::Database database(game.folder.path + "/services.sqlite");
    database.Run(R"(
        CREATE TEMP TABLE crowd AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 10000)
            SELECT 'P' || i AS id, i * 100 AS score FROM n;
        INSERT INTO accounts (id, name, created, last_login) SELECT id, id, 0, 0 FROM crowd;
        INSERT INTO players (id) SELECT id FROM crowd;
        INSERT INTO rankings (name, player, score, reached, party)
            SELECT 'EVN1000004/TotalScore', id, score, 0, (SELECT party FROM rankings LIMIT 1) FROM crowd;
        INSERT INTO statistics (name, account, value, reached) SELECT 'BBE1000001', id, score, 0 FROM crowd;
    )");
    service::Rankings(database).Enter("EVN1000004/TotalScore", game.device.player, 500'000, {}, testTime);
}

void GetTowerRanking(benchmark::State& state)
{
    Game game;
    CrowdTheRankings(game);
    const auto list = static_cast<Server::ListType>(state.range(0));
    for (auto _ : state) {
        const auto reply = game.device.Call<Server::GetTowerRankingResponse>(
            "GetTowerRanking", Server::GetTowerRankingRequest{Server::RankingType::TotalScore, list});
        if (reply.Ranking.size() != 50) state.SkipWithError("not all are listed");
    }
}

void GetLeaderboardAroundPlayer(benchmark::State& state)
{
    Game game;
    CrowdTheRankings(game);
    for (auto _ : state) {
        const auto reply = game.device.Account<Accounts::GetLeaderboardResult>(
            "GetLeaderboardAroundPlayer", Accounts::GetLeaderboardAroundPlayerRequest{"BBE1000001", "P5000", 100});
        if (reply.Leaderboard.size() != 100) state.SkipWithError("not all are listed");
    }
}

void StartServices(benchmark::State& state)
{
    const TemporaryFolder folder;
    for (auto _ : state) service::Services services(TestSettings(folder.path));
}

BENCHMARK(Login)->Unit(benchmark::kMillisecond);
BENCHMARK(UpdateHomeStage)->Unit(benchmark::kMillisecond);
BENCHMARK(GetFollowAndFollowerList)->Unit(benchmark::kMillisecond);
BENCHMARK(GetTowerRanking)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(GetLeaderboardAroundPlayer)->Unit(benchmark::kMillisecond);
BENCHMARK(StartServices)->Unit(benchmark::kMillisecond);

}
