#include <benchmark/benchmark.h>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "game/data/master_models.h"
#include "game/data/master_tables.h"
#include "game/data/models/skill.h"
#include "game/data/special_item_detail.h"
#include "game/data/tables/table.h"

using namespace Orvane;

namespace {

MasterTables ReadAllTables()
{
    MasterTables tables;
    for (const auto& table : Models::AllTables()) {
        tables.Read(table.Name, ReadFile("content/tables/" + std::string(table.Name) + ".asset.json"));
    }
    return tables;
}

// From the files to the models: what a player waits for at the title. Below 100 ms.
void LoadAndImportAllTables(benchmark::State& state)
{
    for (auto _ : state) {
        const auto tables = ReadAllTables();
        benchmark::DoNotOptimize(MasterModels::Import(tables, {}));
    }
}
BENCHMARK(LoadAndImportAllTables)->Unit(benchmark::kMillisecond);

void FindAModel(benchmark::State& state)
{
    const auto models = MasterModels::Import(ReadAllTables(), {});
    for (auto _ : state) benchmark::DoNotOptimize(models.Find<Models::Skill>("SKL100800111"));
}
BENCHMARK(FindAModel);

}
