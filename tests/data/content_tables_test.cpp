#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "game/data/master_tables.h"
#include "game/data/tables/table.h"

using namespace Orvane;

TEST(Content, EveryTableIsReadWithoutAWarning)
{
    std::string log;
    SetLogSink([&](LogLevel, std::string_view message) { log.append(message).append("\n"); });

    MasterTables tables;
    for (const auto& table : Models::AllTables()) {
        const auto text = ReadFile("content/tables/" + std::string(table.Name) + ".asset.json");
        tables.Read(table.Name, text);
    }

    EXPECT_EQ(log, "");
}
