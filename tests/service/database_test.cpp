/*
 * Checks what the services do when their SQLite file is damaged, locked by another connection or
 * can't grow. The first two tests need a real file and skip themselves when StoreIn names another
 * place. They speak to the services through a Device and touch the file beside them, directly or
 * as a second connection.
 */
#include "service/store/database.h"

#include <gtest/gtest.h>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "game/data/server/run.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

TEST(Database, LeavesADamagedFileAsItIs)
{
    const TemporaryFolder folder;
    if (StoreIn(folder.path) != folder.path) GTEST_SKIP() << "there is no file";
    const std::string path = folder.path + "/services.sqlite";
    std::string log;
    {
        service::Services services(TestSettings(folder.path));
        Device device{services};
        device.Start("device");
        // Read while the services still run, since SQLite removes the log when the last connection
        // closes.
        log = engine::ReadFile(path + "-wal");
    }
    const auto whole = engine::ReadFile(path);
    auto withAHole = whole;
    // Ten blocks of 4096 bytes become question marks from offset 12288 on. The length stays, so
    // the size alone doesn't betray it.
    withAHole.replace(3 * 4096, 10 * 4096, 10 * 4096, '?');
    for (const auto& damaged : {std::string(5000, '?'), whole.substr(0, whole.size() / 2), withAHole, std::string()}) {
        engine::WriteFile(path, damaged);
        EXPECT_THROW(service::Services(TestSettings(folder.path)), engine::IOException);
        EXPECT_TRUE(engine::ReadFile(path) == damaged);
    }
    engine::WriteFile(path + "-wal", log);  // of the one that was in its place
    engine::WriteFile(path, whole);
    service::Services services(TestSettings(folder.path));
    Device device{services};
    device.LogInToAccount("device", false);
    EXPECT_EQ(device.refusal, 0);
}

TEST(Database, LetsDevicesAskAgainWhileAToolHoldsIt)
{
    const TemporaryFolder folder;
    if (StoreIn(folder.path) != folder.path) GTEST_SKIP() << "there is no file";
    service::Services services(TestSettings(folder.path));
    Device device{services};
    device.Start("device");
    const auto request = device.Pack("/api/GetAssist", Orvane::Server::GetAssistRequest{});
    service::Database tool(folder.path + "/services.sqlite");
    // BEGIN IMMEDIATE takes the write lock at once. The same packed request has to succeed after
    // the rollback, so the failed try mustn't use it up.
    tool.Do("BEGIN IMMEDIATE");
    EXPECT_EQ(services.Answer(request).Status, 0);
    tool.Do("ROLLBACK");
    EXPECT_EQ(services.Answer(request).Status, 200);
}

TEST(Database, SaysWhenTheDiskIsFull)
{
    try {
        service::Database("/proc/version");  // there is never any room
        FAIL();
    } catch (const engine::IOException& error) {
        EXPECT_NE(error.Message().find("disk is full"), std::string::npos) << error.Message();
    }
}
