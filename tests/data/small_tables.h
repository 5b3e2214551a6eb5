#pragma once

#include <map>
#include <string>

#include "engine/core/log.h"
#include "game/data/master_models.h"
#include "game/data/master_tables.h"
#include "game/data/special_item_detail.h"
#include "game/data/tables/table.h"

// Tables that a test writes down as far as it needs them; all others are empty. Collects the warnings.
class SmallTables {
public:
    // By the letters of the table, what stands between its braces: {"CHR", R"("Characters": [{"ID": "CHR1"}])"}
    explicit SmallTables(std::map<std::string, std::string> texts)
    {
        texts.emplace("SCR", R"("Scores": [{"ID": "SCR1", "DifficultyRate": "100"}])");  // the game can't do without
        for (const auto& table : Orvane::Models::AllTables()) {
            tables.Read(table.Name, "{" + texts[std::string(table.Name.substr(0, 3))] + "}");
        }
    }
    ~SmallTables() { engine::SetLogSink(_before); }

    Orvane::MasterModels Import()
    {
        return Orvane::MasterModels::Import(tables, {.GoldShowName = "Gold", .OrbShowName = "Orb"});
    }

    std::string log;

private:
    engine::LogSink _before =
        engine::SetLogSink([this](engine::LogLevel, std::string_view message) { log.append(message).append("\n"); });

public:
    Orvane::MasterTables tables;
};
