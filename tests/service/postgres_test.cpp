/*
 * Runs the tests of the services once more against a PostgreSQL server of its own, by starting the
 * test program again with a filter and the server's address in STORE. Another test lets two
 * connections get into conflict and demands a silent repeat. Both are skipped where the server's
 * programs aren't installed.
 */
#include <gtest/gtest.h>

#include "engine/core/process.h"
#include "tests/support/own_postgres.h"

// Everything that holds for services with a file holds for those that share a database.
TEST(OnPostgres, AllTestsOfTheServicesPass)
{
    if (OwnPostgres::Programs().empty()) GTEST_SKIP() << "PostgreSQL isn't installed";
    std::string names;
    const auto& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const std::string suite = all.GetTestSuite(i)->name();
        // A suite is placed by the file of its first test. This suite itself is left out below, or
        // each child would start another.
        const std::string file = all.GetTestSuite(i)->GetTestInfo(0)->file();
        if (file.find("tests/service/") != std::string::npos && suite != "OnPostgres") names += suite + ".*:";
    }
    // In a filter everything behind the minus is excluded, so the suites to run must all be added
    // before it.
    names += "-Missions.EachCanBeDoneAndCountsWhatIsDone:";  // asks about the content alone, and for a minute
    names +=
        "AccountsFile.*:Database.LeavesADamagedFileAsItIs:"  // there is none
        "Database.LetsDevicesAskAgainWhileAToolHoldsIt";     // and whoever skips one here hides what fails

    // Nothing here has to outlive a crash, and without fsync the server is faster.
    const OwnPostgres postgres({"fsync=off"});
    const auto command = "STORE='" + postgres.Address() + "' " + engine::ProgramFolder() +
                         "/tests --gtest_brief=1 '--gtest_filter=" + names + "'";
    EXPECT_EQ(std::system(command.c_str()), 0);
}

TEST(OnPostgres, AConflictAtTheEndIsNoWordInTheLog)
{
    if (OwnPostgres::Programs().empty()) GTEST_SKIP() << "PostgreSQL isn't installed";
    const OwnPostgres postgres({"fsync=off"});
    service::Database one(postgres.Address()), other(postgres.Address());
    one.Run("CREATE TABLE places (id INTEGER PRIMARY KEY, taken INTEGER); INSERT INTO places VALUES (1, 0), (2, 0)");
    // Reads both rows and writes one. Of two such transactions side by side neither sees the
    // other's 1, which no serial order allows, so one of them has to start again.
    const auto take = [](service::Database& database, std::int64_t place) {
        auto taken = database.Ask("SELECT sum(taken) FROM places");
        taken.Next();
        database.Do("UPDATE places SET taken = ? WHERE id = ?", {taken.Int(0) + 1, place});
    };
    int attempts = 0;
    testing::internal::CaptureStderr();
    one.AsAWhole([&] {
        take(one, 1);
        // Only the first attempt is disturbed, so the second can go through.
        if (++attempts == 1) other.AsAWhole([&] { take(other, 2); });
    });
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    EXPECT_EQ(attempts, 2);
}
