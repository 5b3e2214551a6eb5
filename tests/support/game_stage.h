#pragma once

#include "framework/clock/backend_chrono.h"
#include "game/data/gv.h"
#include "game/data/master_helper.h"
#include "game/data/master_loader.h"
#include "game/data/tables/table.h"
#include "tests/support/test_stage.h"

// A stage with the game's tables and clock, as when home opens.
class GameStage : public TestStage {
public:
    explicit GameStage(engine::EngineSettings settings = {}) : TestStage(std::move(settings))
    {
        std::vector<std::string> codes;
        for (const auto& table : Orvane::Models::AllTables()) {
            if (table.Name.ends_with("Catalogue")) codes.emplace_back(table.Name.substr(0, 3));
        }
        Run(Orvane::MasterHelper::LoadTables(codes));
        Orvane::MasterLoader::ImportMaster();
        Brindle::BackendChrono::Reset({2024, 5, 2, 3, 0, 0, engine::DateTimeKind::Utc});
    }
};
