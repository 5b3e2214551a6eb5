/*
 * Starts the real game as a child process, lets it play a scripted journey at a given time, and
 * judges it by its exit status and by what it printed. A Device stands for one player's device:
 * its temporary folder keeps the database and the shots from one start to the next, so a later
 * journey finds what an earlier one stored. Most tests therefore call Begin first and go on with
 * later times in the same folder.
 */
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <string>

#include "engine/core/files.h"
#include "engine/core/process.h"
#include "service/game/player.h"
#include "tests/support/temporary_folder.h"

// Journeys that go through the whole game, as a player's device runs it: a process for each start, one folder for all.

namespace {

struct Device {
    TemporaryFolder folder;
    std::string said;  // by the last game

    // The quick way home, for those who want to see what comes then.
    bool Begin() { return Play("start_at_home", "2024-04-01T03:00:00Z", "--skip-tutorial"); }

    // Returns true when the game ends with status 0. The journey's path is relative, so the tests
    // have to be started from the folder that contains tests/journeys. The 2>&1 at the end brings
    // errors into the same pipe, and so into said.
    bool Play(const std::string& journey, const std::string& date, const std::string& option = "")
    {
        const auto command = engine::ProgramFolder() + "/skyvault --journey tests/journeys/" + journey +
                             ".json --now " + date + " --data " + folder.path + "/data --shots " + folder.path +
                             "/shots " + option + " 2>&1";
        auto* game = popen(command.c_str(), "r");
        said.clear();
        // fgetc gives an int, and c has to stay one: as a char, the byte 255 could be taken for
        // EOF.
        for (int c; (c = std::fgetc(game)) != EOF;) said += static_cast<char>(c);
        // pclose waits for the child to end, so the next start or a look at its files cannot
        // overlap with this one.
        return pclose(game) == 0;
    }

    // The player's bag, as after many runs.
    void Fill(std::vector<Orvane::UserMaterial> bag)
    {
        // Writes straight into the game's own database, between two starts. A game must have run
        // in this folder before, since the account is looked up by its name and not created. The
        // bag is replaced as a whole, not added to. The database is closed again when Fill
        // returns, before the next game opens it.
        service::Database database(folder.path + "/data/services.sqlite");
        service::PlayerStore players(database);
        auto account = database.Ask("SELECT id FROM accounts WHERE name = 'ももた'", {});
        account.Next();
        auto player = players.Load(std::string(account.Text(0)));
        player->Materials = std::move(bag);
        player->Status.G = 300000;
        players.Save(*player);
    }
};

}

TEST(Journeys, ANewPlayerRunsFirstAndIsThenLedFromPresentToPresent)
{
    Device device;
    EXPECT_TRUE(device.Play("first_start", "2024-04-01T03:00:00Z")) << device.said;
}

TEST(Journeys, APlayerIsWelcomedAnewEachDay)
{
    Device device;
    ASSERT_TRUE(device.Begin()) << device.said;
    // Seven hours after the start, then one hour later, then the next day: the folder stays the
    // same and the clock moves on.
    EXPECT_TRUE(device.Play("second_start", "2024-04-01T10:00:00Z")) << device.said;
    EXPECT_TRUE(device.Play("around_home", "2024-04-01T11:00:00Z")) << device.said;
    EXPECT_TRUE(device.Play("next_day", "2024-04-02T03:00:00Z")) << device.said;
    EXPECT_TRUE(device.Play("shop", "2024-04-02T10:00:00Z")) << device.said;
}

TEST(Journeys, ThePlayerGoesIntoARunAndComesBackWithRewards)
{
    Device device;
    ASSERT_TRUE(device.Begin()) << device.said;
    EXPECT_TRUE(device.Play("first_quest", "2024-04-01T10:00:00Z")) << device.said;
}

TEST(Journeys, AHeroIsRaisedAsFarAsItGoesAndRunsAsStrong)
{
    Device device;
    ASSERT_TRUE(device.Begin()) << device.said;
    device.Fill({{"ITM2000004", 20},
                 {"ITM3010001", 50},
                 {"ITM3010002", 50},
                 {"ITM3010003", 50},
                 {"ITM3021001", 60},
                 {"ITM3021002", 60},
                 {"ITM3021003", 60},
                 {"ITM3030001", 20},
                 {"ITM41008001", 3}});
    // An ASSERT, because growth_kept looks at what this journey leaves behind and would say
    // nothing useful without it.
    ASSERT_TRUE(device.Play("growth", "2024-04-01T10:00:00Z")) << device.said;
    EXPECT_TRUE(device.Play("growth_kept", "2024-04-01T11:00:00Z")) << device.said;
}

TEST(Journeys, HomeLeadsToAllThatEventsOffer)
{
    Device device;
    ASSERT_TRUE(device.Begin()) << device.said;
    EXPECT_TRUE(device.Play("events", "2024-04-01T10:00:00Z")) << device.said;
}

TEST(Journeys, ThePlayerMakesATeamAndEndsIt)
{
    Device device;
    ASSERT_TRUE(device.Begin()) << device.said;
    EXPECT_TRUE(device.Play("team", "2024-04-01T10:00:00Z")) << device.said;
}

// evening_whole.json plays all twenty runs of it, in two minutes.
TEST(Journeys, AStrangersEveningGoesFromThingToThingAndStaysLight)
{
    Device device;
    EXPECT_TRUE(device.Play("evening", "2024-04-01T09:00:00Z")) << device.said;
    // Measured once the game has ended; a whole evening may leave less than five million bytes.
    EXPECT_LT(std::filesystem::file_size(device.folder.path + "/data/services.sqlite"), 5'000'000u);
}

TEST(Journeys, TwoGamesDontShareTheirProgress)
{
    Device device;
    engine::CreateFolder(device.folder.path + "/data");
    // The lock needs a name to be held until the end of the test; a temporary would let go of it
    // before the game starts. The folder is created by hand above because no game has run here
    // yet.
    const engine::FileLock other(device.folder.path + "/data/lock");
    EXPECT_FALSE(device.Play("second_start", "2024-04-01T03:00:00Z"));
    EXPECT_NE(device.said.find("already running"), std::string::npos) << device.said;
}
