#include <benchmark/benchmark.h>

#include "game/combat/damage_calculator.h"
#include "tests/support/arena.cpp"  // the fighters of the tests

using namespace Orvane;

namespace {

// Four parties and 40 enemies, each of them with three states.
struct Crowd {
    Arena arena;
    std::vector<Ref<Status>> all;

    Crowd()
    {
        for (int i = 1; i < 4; ++i) arena.NewParty();
        for (int i = 1; i < 40; ++i) arena.NewEnemy();
        for (const auto& party : arena.field.Parties) {
            for (const auto& status : party->GetStatuses()) all.push_back(status);
        }
        for (const auto& enemy : arena.field.Enemies) all.push_back(enemy);
        for (const auto& status : all) {
            for (const int param : {2, 3, 24}) {
                status->GetStateManager().AddState(*status,
                                                   State::CreateState({.Time = 1e9f,
                                                                       .Interval = 1e9f,
                                                                       .Value = 0.01f,
                                                                       .StateType = StateType::Buff,
                                                                       .ParamType = static_cast<std::int16_t>(param),
                                                                       .RangeType = RangeType::Member}));
            }
        }
    }
};

}

// What the fight costs in a step of the run: everybody's states count down, controllers ask what holds the main
// characters, and five blows land. All of it should stay under 50 µs.
static void StepOfCombat(benchmark::State& state)
{
    Crowd crowd;
    const auto& parties = crowd.arena.field.Parties;
    for (auto _ : state) {
        crowd.arena.Frame(0.02);
        for (const auto& party : parties) {
            const auto& main = *party->CurrentStatus().Value();
            auto& states = party->GetStateManager();
            int held = states.IsFreeze(main) + states.IsVortex(main) + states.IsBind(main) + states.IsSnowMan(main) +
                       states.IsSpiderWeb(main) + states.IsWaterFlow(main) + states.IsTorabasami(main);
            benchmark::DoNotOptimize(held);
        }
        for (std::size_t i = 0; i < 5; ++i) {
            auto& taker = *crowd.arena.field.Enemies[i * 8];
            const auto hit = DamageCalculator::Instance().CalculateNormalDamage(*crowd.all[i], taker, {});
            benchmark::DoNotOptimize(hit.Damage);
        }
    }
}
BENCHMARK(StepOfCombat)->Unit(benchmark::kMicrosecond);
