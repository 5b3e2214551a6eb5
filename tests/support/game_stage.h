#pragma once

#include "framework/clock/backend_chrono.h"
#include "game/data/master_helper.h"
#include "game/data/master_loader.h"
#include "game/state/gv.h"
#include "tests/support/test_stage.h"
#include "tools/scenes/all_tables.h"

// A stage with the game's tables and clock, as when home opens.
class GameStage : public TestStage {
public:
    explicit GameStage(engine::EngineSettings settings = {}) : TestStage(std::move(settings))
    {
        Run(tools::LoadAllTables());
        Brindle::BackendChrono::Reset({2024, 5, 2, 3, 0, 0, engine::DateTimeKind::Utc});
    }
};
