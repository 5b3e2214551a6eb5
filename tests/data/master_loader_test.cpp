/*
 * Loads master tables on a test stage and follows both ways to them: the load and import of what a
 * run needs, after which rows are found by type and key, and the load of a single table, which
 * answers by a stream. The fixture gathers warnings and errors in a string, so that a test can
 * compare what was reported.
 */
#include "game/data/master_loader.h"

#include <gtest/gtest.h>

#include "game/data/models/event.h"
#include "game/data/models/gacha.h"
#include "game/data/models/skill.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/tables/tower_tables.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

struct MasterLoading : testing::Test {
    TestStage stage;
    std::string log;
    LogSink before = SetLogSink([this](LogLevel level, std::string_view message) {
        if (level >= LogLevel::Warning) log.append(message).append("\n");
    });
    // The sink holds this fixture's address, so the former one has to be back before the log goes.
    ~MasterLoading() override { SetLogSink(before); }
};

}

TEST_F(MasterLoading, AnswersByTypeAndKeyOnceItIsImported)
{
    EXPECT_EQ(MasterLoader::GetMaster<Models::Skill>("SKL100800101"), nullptr);
    EXPECT_THROW(MasterLoader::ImportForInGame(), KeyNotFoundException);

    stage.Run(MasterLoader::LoadMastersForInGame());
    MasterLoader::ImportForInGame();

    EXPECT_EQ(MasterLoader::GetMaster<Models::Skill>("SKL100800101")->CharacterID, "CHR1008001");
    EXPECT_EQ(MasterLoader::GetMaster<Models::Gacha>("GAHCatalogue"), nullptr);  // not needed in a run
    EXPECT_EQ(log, "");
    // The log below holds this key alone: the lookups before the import and in a table that wasn't
    // imported gave null without a message.
    EXPECT_EQ(MasterLoader::GetMaster<Models::Skill>("SKL0"), nullptr);
    EXPECT_EQ(log, "読み込みエラー：SKL0\n");
}

TEST_F(MasterLoading, LoadsEachTableOnceAndTellsLateSubscribers)
{
    // Both loads are begun before a frame has passed, so GetMaster still throws.
    const auto first = MasterHelper::LoadMaster<Models::BossCycleQuest>("BCQCatalogue");
    const auto second = MasterHelper::LoadMaster<Models::BossCycleQuest>("BCQCatalogue");
    EXPECT_THROW((void)MasterHelper::GetMaster<Models::BossCycleQuest>("BCQCatalogue"), KeyNotFoundException);
    stage.Frames(3);

    const auto held = MasterHelper::GetMaster<Models::BossCycleQuest>("BCQCatalogue");
    int told = 0;
    for (const auto& load : {first, second}) {
        // The load is long done here, yet both streams must hand over the very object that
        // GetMaster gives.
        load.Subscribe([&](const auto& table) { told += table == held; }).AddTo(stage);
    }
    EXPECT_EQ(told, 2);

    std::string error;
    // An unknown name fails through the error callback and not at the call.
    MasterHelper::LoadMaster<Models::BossCycleQuest>("XXXCatalogue")
        .Subscribe({}, [&](const std::exception_ptr& e) { error = MessageOf(e); })
        .AddTo(stage);
    stage.Frames(3);
    EXPECT_NE(error, "");
}
