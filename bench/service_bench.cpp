#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "game/data/server/events.h"
#include "game/data/server/follow.h"
#include "game/data/server/home_stage.h"
#include "game/data/server/mail.h"
#include "service/game/player.h"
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

void Populate(service::Database& database)
{
    database.Run(R"(
        CREATE TEMP TABLE crowd AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100000)
            SELECT 'P' || i AS id, i * 100 AS score FROM n;
        INSERT INTO accounts (id, name, created, last_login) SELECT id, id, 0, 0 FROM crowd;
        INSERT INTO players (id) SELECT id FROM crowd;
    )");
}

// The caller stands in their middle.
void CrowdTheRankings(Game& game)
{
    service::Database database(game.folder.path + "/services.sqlite");
    Populate(database);
    database.Run(R"(
        DELETE FROM rankings_steps;
        DELETE FROM statistics_steps;
        INSERT INTO rankings (name, player, score, reached, party)
            SELECT 'EVN1000004/TotalScore', id, score, 0, (SELECT party FROM rankings LIMIT 1) FROM crowd;
        INSERT INTO statistics (name, account, value, reached) SELECT 'BBE1000001', id, score, 0 FROM crowd;
    )");
    service::Standings(database, {"", "statistics", "account", "value"});
    service::Rankings(database).Enter("EVN1000004/TotalScore", game.device.player, 5'000'000, {}, testTime);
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
            "GetLeaderboardAroundPlayer", Accounts::GetLeaderboardAroundPlayerRequest{"BBE1000001", "P50000", 100});
        if (reply.Leaderboard.size() != 100) state.SkipWithError("not all are listed");
    }
}

// Somebody with 500 mails whom 1,000 follow. A call has 10 ms then, and the game reads its reply in 5.
struct Popular : Game {
    Popular()
    {
        service::Database database(folder.path + "/services.sqlite");
        service::PlayerStore players(database);
        auto star = *players.Load(device.player);
        service::Transaction together(database);
        for (int i = 0; i < 1000; ++i) {
            auto fan = star;
            fan.ID = "FAN" + std::to_string(i);
            database.Do("INSERT INTO accounts (id, created, last_login) VALUES (?, 0, 0)", {fan.ID});
            players.Add(fan);
            players.Save(fan);
            players.Follow(fan.ID, star.ID, testTime);
        }
        const auto mail = star.Mails.at(0);
        for (int i = 0; i < 500; ++i) (star.Mails.emplace_back(mail)).ID = "M" + std::to_string(i);
        players.Save(star);
        together.Commit();
    }
};

template<class Answer, class Asked> void Popularity(benchmark::State& state, const char* path, const Asked& asked)
{
    Popular game;
    std::string reply;
    for (auto _ : state) {
        state.PauseTiming();
        const auto request = game.device.Pack(path, asked);
        state.ResumeTiming();
        auto answer = game.services.Answer(request);
        if (answer.Status != 200) return state.SkipWithError("refused");
        reply = std::move(answer.Body);
    }
    const auto start = std::chrono::steady_clock::now();
    constexpr int times = 20;
    for (int i = 0; i < times; ++i) benchmark::DoNotOptimize(FromJson<Answer>(reply));
    const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - start;
    state.counters["ms to read"] = passed.count() / times;
}

void ListAThousandFollowers(benchmark::State& state)
{
    Popularity<Server::GetFollowAndFollowerListResponse>(state, "/api/GetFollowAndFollowerList",
                                                         Server::GetFollowAndFollowerListRequest{});
}

void ReadOneOf500Mails(benchmark::State& state)
{
    Popularity<Server::ReadMailResponse>(state, "/api/ReadMail", Server::ReadMailRequest{"M7"});
}

// A key that is known already: nothing of it waits for the disk.
void LogInToAccount(benchmark::State& state)
{
    Game game;
    for (auto _ : state) game.device.LogInToAccount("device", false);
}

void StartWithAHundredThousand(benchmark::State& state)
{
    const TemporaryFolder folder;
    {
        service::Services services(TestSettings(folder.path));
        Device device{services};
        device.Start("device");
        service::Database database(folder.path + "/services.sqlite");
        Populate(database);
        database.Do(
            "INSERT INTO player_parts (player, part, json) SELECT crowd.id, part, json "
            "FROM crowd, player_parts WHERE player = ?",
            {device.player});  // each as much as he has
    }
    state.counters["MB"] = static_cast<double>(std::filesystem::file_size(folder.path + "/services.sqlite")) / 1e6;
    for (auto _ : state) service::Services services(TestSettings(folder.path));
}

void StartServices(benchmark::State& state)
{
    const TemporaryFolder folder;
    for (auto _ : state) service::Services services(TestSettings(folder.path));
}

BENCHMARK(Login)->Unit(benchmark::kMillisecond);
BENCHMARK(UpdateHomeStage)->Unit(benchmark::kMillisecond);
BENCHMARK(GetFollowAndFollowerList)->Unit(benchmark::kMillisecond);
BENCHMARK(GetTowerRanking)->Arg(0)->Arg(1)->Iterations(200)->Unit(benchmark::kMillisecond);
BENCHMARK(GetLeaderboardAroundPlayer)->Iterations(200)->Unit(benchmark::kMillisecond);
BENCHMARK(ListAThousandFollowers)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadOneOf500Mails)->Unit(benchmark::kMillisecond);
BENCHMARK(LogInToAccount)->Unit(benchmark::kMillisecond);
BENCHMARK(StartWithAHundredThousand)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(StartServices)->Unit(benchmark::kMillisecond);

}
