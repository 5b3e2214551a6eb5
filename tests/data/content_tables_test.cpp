/*
 * Reads each table listed by AllTables from the content folder, imports them together, and
 * collects what is logged on the way, which has to be nothing.
 */
#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "game/data/master_models.h"
#include "game/data/master_tables.h"
#include "game/data/special_item_detail.h"
#include "game/data/tables/table.h"

using namespace Orvane;

TEST(Content, TheTablesAreReadAndImportedWithoutAWarning)
{
    std::string log;
    const auto before = SetLogSink([&](LogLevel, std::string_view message) { log.append(message).append("\n"); });

    MasterTables tables;
    for (const auto& table : Models::AllTables()) {
        tables.Read(table.Name, ReadFile("content/tables/" + std::string(table.Name) + ".asset.json"));
    }
    MasterModels::Import(
        tables, FromJson<SpecialItemDetail>(ReadFile("content/settings/Configurations/SpecialItemDetail.json")));
    // The sink writes to the local log, so the old one returns before that goes out of scope.
    SetLogSink(before);

    EXPECT_EQ(log, "");
}
